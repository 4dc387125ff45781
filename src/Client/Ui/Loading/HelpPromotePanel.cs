namespace Orrin.Client.Ui;

/// <summary>Shows one text of help.</summary>
public sealed class HelpPromotePanel : PanelLogic
{
    /// <param name="key">That of the text.</param>
    [OpenWith]
    public void ShowHelp(string key) => Need<Text>("content").Content = TextManager.GetUIString(key);

    protected override void OnInit()
    {
        BindButton(Need<Button>("CloseBtn"), HideSelf);
        BindButton(Need<Button>("Button"), HideSelf);
    }
}
