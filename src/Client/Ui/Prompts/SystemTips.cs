/*
 * Fills a window with a title and a body text from the first two show parameters, on opening and
 * again on refresh, and hides it through either of two buttons.
 */
namespace Orrin.Client.Ui;

/// <summary>Explains a window. It is opened with a title and a text.</summary>
public sealed class SystemTips : PanelLogic
{
    protected override void OnInit()
    {
        BindButton(Need<Button>("TweenRoot/BtnClose"), HideSelf);
        BindButton(Need<Button>("Panel"), HideSelf);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        if (showParams is not [var title, var content, ..])
            return;
        Need<Text>("TweenRoot/Title/TitleText").Content = $"{title}";
        // A backslash followed by the letter n in the content becomes a real line break.
        Need<Text>("TweenRoot/content").Content = $"{content}".Replace("\\n", "\n");
        PlayOpenAnimation(Need("TweenRoot"));
    }

    protected override void OnRefresh(params object?[] showParams) => OnOpen(showParams);
}
