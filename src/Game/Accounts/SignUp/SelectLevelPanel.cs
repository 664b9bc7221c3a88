using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Scenery;

namespace Norvel.Accounts.SignUp;

/// <summary>Asks a new family for the school year of its child, as the last step of the sign-up.</summary>
public sealed class SelectLevelPanel : AppPanel
{
    const float Edge = 66;

    Text advice = null!;
    Box adviceGround = null!;

    public Button returnButton = null!;
    public CustomGridLayout cardsHolder = null!;

    public static SelectLevelPanel Build(Builder inScene)
    {
        // The box keeps taps from the screen behind.
        var panel = inScene.Box("Level choice", Look.Cream).Fill().Object.Add<SelectLevelPanel>();
        panel.Canvas.Order = 10;
        panel.Inside().Scenery(SceneryKind.Parent);
        var form = panel.Inside().Group("Form").Fill();
        var inside = form.Inside();
        inside.Wordmark(68).At(Reading.Program, Anchor.UpperLeft, 66, -50);
        panel.returnButton = inside.Tool("Back", "close").LeadsOut().At(Reading.Program, Anchor.UpperRight, -48, -40);
        var words = inside.Group("Words").Edge(Anchor.Center, 1080, Edge, Edge).Inside();
        words.Line("SignUpLevelTitle", 219, 68, 800, Look.Ink);
        words.Line("SignUpLevelText", 290, 36, 500, Look.InkSoft);
        var row = words.Group("Levels").Edge(Anchor.Top, LevelCardButton.Height + 20, inDistance: 386);
        panel.cardsHolder = row.Object.Add<CustomGridLayout>();
        // Parents who don't find the year look here.
        words.Line("SignUpLevelMissing", 917, 36, 500, Look.InkSoft);
        panel.adviceGround = words.Box("Refused", Look.CoralPale, 28).Edge(Anchor.Top, 88, inDistance: 960).Untouchable().Hidden();
        panel.advice = panel.adviceGround.Inside().Text("Advice", "", 32, 700, Look.CoralLip).Fill(32, 0, 32, 0);
        panel.advice.Overflow = TextOverflow.Shrink;
        return panel;
    }

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        returnButton.OnClick += () => ClosePanel();
    }

    public void AddChild(LevelCardButton inCard) => LevelCards.Add(cardsHolder, inCard);

    public void UpdateLayout() => LevelCards.Arrange(cardsHolder);

    /// <summary>Shows below the school years that the choice wasn't saved, and what to do.</summary>
    public void SayWrong(string inTextId)
    {
        adviceGround.Object.Active = inTextId.Length > 0;
        if (inTextId.Length > 0) advice.Value = UiTexts.Get(inTextId);
    }
}
