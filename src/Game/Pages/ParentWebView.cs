using System.Globalization;
using System.Numerics;
using Norvel.App;
using Norvel.Ui;

namespace Norvel.Pages;

/// <summary>The parents' page about a child, over the child's own screen. Every opening fetches it anew.</summary>
public sealed class ParentWebView : PanelBase
{
    /// <summary>Of the screen, in each direction.</summary>
    const float Share = 0.8f;
    const int Order = 14;

    WebViewWindow? webViewWindow;

    public Button closeBtn = null!;

    public static ParentWebView Build(Builder inInside)
    {
        var dialog = inInside.Box("Parents’ page", Look.Scrim).Fill().Object.Add<ParentWebView>();
        dialog.Canvas.Order = Order;
        // On the upper outer corner of the window.
        dialog.closeBtn = dialog.Inside().Tool("Close page", "close").LeadsOut();
        return dialog;
    }

    public void Initialize()
    {
        closeBtn.OnClick += Close;
        CloseDialogImmediately();
    }

    /// <param name="inWaiting">What is said until the page is there.</param>
    public void OpenWebView(int inStudentId, string inToken, string inWaiting)
    {
        var address = string.Create(CultureInfo.InvariantCulture, $"{Application.Parameters.database.DashboardUrl}/{inStudentId}/dashboard?token={Uri.EscapeDataString(inToken)}");
        Need<AddressableObjectsSystem>().GetAsset(AddressableObjectsList.MobileWebView, asset =>
        {
            webViewWindow = (WebViewWindow)asset;
            AdaptChildren();
            webViewWindow.Initialize(inWaiting);
            webViewWindow.OpenLink(address);
            OpenDialog();
        }, Object);
    }

    void AdaptChildren()
    {
        var rect = webViewWindow!.Rect;
        (rect.AnchorMin, rect.AnchorMax) = (new Vector2((1 - Share) / 2), new Vector2((1 + Share) / 2));
        rect.SizeDelta = rect.AnchoredPosition = default;
        webViewWindow.Object.SiblingIndex = 0;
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
