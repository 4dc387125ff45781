/*
 * Show fills the whole row, and ends with the call that later updates only the time label.
 */
namespace Orrin.Client.MainView.Buffs;

/// <summary>A row in the list of buffs, with the effect and the remaining time.</summary>
[Layout("PlayerMainPanel/BuffPrefabInfo")]
public sealed class BuffPrefabInfo : SubPanelLogic
{
    private const int DaySeconds = 86400;

    public void Show(ShownBuff buff)
    {
        Need<UISprite>("BuffIcon").spriteName = buff.Row.Icon;
        Need<Text>("BuffName").Content = TextManager.GetNameString(buff.Row.ID) ?? "";
        Need<Text>("BuffEffect").Content = TextManager.GetUIString(buff.Row.Des) ?? "";
        BuffRemainTimeCountDown(buff.Seconds);
    }

    /// <summary>
    /// A count of exactly 86400, one day, is still shown as a countdown; from 86401 on, the text of
    /// Buff_Forever replaces it.
    /// </summary>
    public void BuffRemainTimeCountDown(int count) =>
        Need<Text>("remainTime").Content = count > DaySeconds
            ? TextManager.GetUIString("Buff_Forever")!
            : UtilTools.ConvertCountDown(count);
}
