/*
 * Puts the UI text that ShowHelp looks up by key into the window, and binds both of its buttons to
 * hiding it.
 */
namespace Orrin.Client.Ui;

/// <summary>Shows a help text.</summary>
public sealed class HelpPromotePanel : PanelLogic
{
    [OpenWith]
    public void ShowHelp(string key) => Need<Text>("content").Content = TextManager.GetUIString(key);

    protected override void OnInit()
    {
        BindButton(Need<Button>("CloseBtn"), HideSelf);
        BindButton(Need<Button>("Button"), HideSelf);
    }
}
