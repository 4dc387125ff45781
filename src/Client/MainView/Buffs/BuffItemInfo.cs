namespace Orrin.Client.MainView.Buffs;

/// <summary>The icon of a buff with its remaining time.</summary>
[Layout("PlayerMainPanel/BuffItemInfo")]
public sealed class BuffItemInfo : SubPanelLogic
{
    /// <summary>Raised when any icon is clicked.</summary>
    public static Listeners<BuffItemInfo> ClickBuffCallBack { get; } = new();

    public void Show(ShownBuff buff)
    {
        Need<UISprite>("BuffPicture").spriteName = buff.Row.Icon;
        BufferTimer(buff.Seconds);
    }

    public void BufferTimer(int count) => Need<Text>("buffRemainTime").Content = UtilTools.ConvertCountDown(count);

    protected override void OnInit() => BindButton(Node.GetComponent<Button>(), () => ClickBuffCallBack.Raise(this));
}
