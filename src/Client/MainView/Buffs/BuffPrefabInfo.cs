namespace Orrin.Client.MainView.Buffs;

/// <summary>A line in the list of buffs: what it does, and for how long.</summary>
[Layout("PlayerMainPanel/BuffPrefabInfo")]
public sealed class BuffPrefabInfo : SubPanelLogic
{
    private const int Day = 86400;

    public void Show(ShownBuff buff)
    {
        Need<UISprite>("BuffIcon").spriteName = buff.Row.Icon;
        Need<Text>("BuffName").Content = TextManager.GetNameString(buff.Row.ID) ?? "";
        Need<Text>("BuffEffect").Content = TextManager.GetUIString(buff.Row.Des) ?? "";
        BuffRemainTimeCountDown(buff.Seconds);
    }

    public void BuffRemainTimeCountDown(int count) =>
        Need<Text>("remainTime").Content = count > Day ? TextManager.GetUIString("Buff_Forever")! : UtilTools.ConvertCountDown(count);
}
