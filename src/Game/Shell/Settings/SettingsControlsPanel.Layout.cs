/*
 * Builds the settings card: a slider with a percentage for each volume, a button for each language
 * and, in a chapter, one for help. Build makes the card with an empty content group. Arrange fills
 * that group and can run again after a change of language. It leaves the percentages empty and
 * puts the new controls into volumes, from which ShowVolumes takes them, so ShowVolumes has to
 * follow before the card is seen.
 */
using Norvel.App;
using Norvel.Messages;
using Norvel.Messages.Chat;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Shell.Settings;

partial class SettingsControlsPanel
{
    const float Edge = 56, Gap = 24;

    /// <summary>
    /// Rows appear on the card in this order. The text ids are looked up in Arrange, so the labels
    /// follow the language although this array is static.
    /// </summary>
    static readonly (AudioSettingsType type, string name, string text, string picture)[] rows =
    [
        (AudioSettingsType.Master, "Everything", "SettingsMaster", "speaker-high-volume"),
        (AudioSettingsType.Background, "Music", "SettingsMusic", "musical-notes"),
        (AudioSettingsType.Sfx, "Effects", "SettingsEffects", "bell"),
        (AudioSettingsType.InGame, "Voices", "SettingsVoices", "studio-microphone"),
    ];

    CanvasGroup content = null!;
    /// <summary>
    /// Set only when Arrange runs in a chapter, so it can be null.
    /// </summary>
    NotificationsButtonAnimation? chatSupport;

    public static SettingsControlsPanel Build(Builder inScene)
    {
        var panel = inScene.CardScreen<SettingsControlsPanel>("Settings", 14, 1168, 874);
        panel.content = panel.Card.Inside().Group("Content").Fill();
        panel.CloseWith(panel.CloseView);
        return panel;
    }

    /// <summary>Builds the card in the current language and reading direction.</summary>
    void Arrange()
    {
        // Without this, a second call would lay new controls over the old ones.
        content.Object.DestroyChildren();
        Head(UiTexts.Get("SettingsTitle"));
        var reading = Reading.Program;
        var inside = content.Inside();
        // Offset from the card's upper edge. The four rows lie at -162, -274, -386 and -498, and
        // the loop ends with -610.
        var top = -162f;
        foreach (var (type, name, text, picture) in rows)
        {
            inside.Box("Plate", Look.Sand, 40).At(reading, Anchor.UpperLeft, Edge, top).Size(80, 80).Untouchable()
                .Inside().Image("Picture", Host.Pictures.Get(picture)).Size(46, 46).Untouchable();
            var label = inside.Text("Label", UiTexts.Get(text), 36, 700, Look.Ink, reading.Start).At(reading, Anchor.UpperLeft, 160, top).Size(224, 80);
            label.Overflow = TextOverflow.Shrink;
            var percent = inside.Text("Percent", "", 36, 800, Look.Ink, reading.End).At(reading, Anchor.UpperRight, -Edge, top).Size(110, 80);
            var slider = AudioSlider.Build(inside, name).At(reading, Anchor.UpperLeft, 400, top - 10).Size(570, 60);
            slider.Initialize(!reading.FromRight);
            // The handler keeps the type and percentage of its own row. A new level is heard at
            // once, while CloseView has the audio system cache it.
            slider.OnValueChange += value =>
            {
                percent.Value = $"{Percent.Of(value)}%";
                AudioSystem.SetAudioLevel(type, value);
            };
            // Replaces the entry of an earlier run, whose controls have been destroyed. Add would
            // throw on the existing key.
            volumes[type] = (slider, percent);
            top -= 112;
        }

        // This distance is positive: with top at -610, the line lies 620 below the upper edge.
        inside.Box("Line", Look.Sand).Edge(Anchor.Top, 4, Edge, Edge, 10 - top).Untouchable();
        inside.Text("Language", UiTexts.Get("SettingsLanguage"), 34, 700, Look.Ink, reading.Start).At(reading, Anchor.UpperLeft, Edge, top - 24).Size(600, 60);
        ArrangeLanguages(inside, reading, top - 106);
        // In a chapter, help can also be opened from here. On other screens, its button stands beside the one for these settings.
        if (Application.CurrentScene != PlayerSceneName.InGame) return;
        var help = inside.Tool("Help", "chat").Framed().At(reading, Anchor.UpperRight, -144, -36);
        chatSupport = NotificationsButtonAnimation.Of(help, OpenChatSupport);
        // A new button needs the count at once. Later changes arrive through
        // UpdateNotificationsChatSupport.
        chatSupport.SetNotifications(ChatSupportSystem.CountOf(GetSystem<ChatSupportSystem>()?.Talker?.Conversation));
    }

    void ArrangeLanguages(Builder inCard, Reading inReading, float inTop)
    {
        var languages = Application.GetPlayerModel()?.availableLanguages ?? [];
        // Shares the inner width so that the buttons and the gaps between them fill it. On a card
        // 1168 wide, two languages get (1168 - 112 + 24) / 2 - 24 = 516 each, and 2 * 516 + 24 =
        // 1056. The divisor stays 1 for an empty list.
        var width = (Card.Rect.Width - 2 * Edge + Gap) / Math.Max(1, languages.Count) - Gap;
        var isChosen = SelectedLanguageIso;
        for (var i = 0; i < languages.Count; i++)
        {
            // Declared inside the loop, so each click handler keeps its own language.
            var language = languages[i];
            var chosen = language.isoCode == isChosen;
            var button = inCard.Push(language.isoCode, language.name, chosen ? new ButtonLook(Look.Ink, Look.Ink, Look.Paper) : Look.White, new ButtonSize(104, 32, 8, 40))
                .At(inReading, Anchor.UpperLeft, Edge + i * (width + Gap), inTop).Width(width);
            var dress = button.Dress();
            dress.IsSelected = chosen;
            // The language in use gets a tick and no click handler, so a press on it asks nothing.
            if (chosen)
            {
                dress.Picture = dress.Content.Inside().Image("Tick").At(inReading, Anchor.Left, 64).Size(46, 46).Untouchable();
                dress.Label!.Fill(inReading, 80, 0, 24, 0);
                dress.SetGlyph("check");
                continue;
            }
            button.Framed().OnClick += () => OnClickLanguageBtn(language);
        }
    }
}
