using System.Numerics;
using Norvel.App;
using Norvel.Ui;

namespace Norvel.Pages;

/// <summary>Shows a web page above its owner's screen. The page is downloaded again each time the dialog opens.</summary>
public class PageDialog : PanelBase
{
    /// <summary>The fraction of the screen that the page covers, in each direction.</summary>
    const float Share = 0.8f;
    const int Order = 14;

    WebViewWindow? webViewWindow;

    public Button closeBtn = null!;

    protected static T Build<T>(Builder inInside, string inName) where T : PageDialog, new()
    {
        var dialog = inInside.Box(inName, Look.Scrim).Fill().Object.Add<T>();
        dialog.Canvas.Order = Order;
        dialog.closeBtn = dialog.Inside().Tool("Close page", "close").LeadsOut();
        return dialog;
    }

    public static PageDialog Build(Builder inInside, string inName) => Build<PageDialog>(inInside, inName);

    public void Initialize()
    {
        closeBtn.OnClick += Close;
        CloseDialogImmediately();
    }

    /// <param name="inWaiting">The text that is shown until the page is loaded.</param>
    public void OpenPage(string inAddress, string inWaiting) => Need<AddressableObjectsSystem>().GetAsset(AddressableObjectsList.MobileWebView, asset =>
    {
        // A previous page still exists if the dialog was opened twice, or while that page is fading out.
        webViewWindow.OrNull()?.Object.Destroy();
        webViewWindow = (WebViewWindow)asset;
        AdaptChildren();
        webViewWindow.Initialize(inWaiting);
        webViewWindow.OpenLink(inAddress);
        OpenDialog();
    }, Object);

    void AdaptChildren()
    {
        var rect = webViewWindow!.Rect;
        (rect.AnchorMin, rect.AnchorMax) = (new Vector2((1 - Share) / 2), new Vector2((1 + Share) / 2));
        rect.SizeDelta = rect.AnchoredPosition = default;
        webViewWindow.Object.SiblingIndex = 0;
        // The button lies on an upper corner of the window: the left one if the program is read from right to left.
        var close = closeBtn.Rect;
        close.AnchorMin = close.AnchorMax = new Vector2(Reading.Program.FromRight ? rect.AnchorMin.X : rect.AnchorMax.X, rect.AnchorMax.Y);
        close.Pivot = new Vector2(0.5f);
        close.AnchoredPosition = default;
    }

    void Close() => CloseDialog(() =>
    {
        webViewWindow.OrNull()?.Object.Destroy();
        webViewWindow = null;
    });

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        webViewWindow = null;
    }
}
