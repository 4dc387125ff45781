namespace Orrin.Client.Features.Dungeons;

/// <summary>How long a dungeon that is won stays open. Whoever has all he wants ends it.</summary>
public sealed class SecretCountDownPanel : PanelLogic
{
    private const int CantBeEnded = 3;

    [OpenWith]
    public void Count(int kind, int seconds)
    {
        Need("BtnEndNow").Active = kind != CantBeEnded;
        CountDown.Start(Need<Text>("Seconds"), seconds, static left => $"{left}", HideSelf);
    }

    protected override void OnInit() => BindButton("BtnEndNow", SecretScenes.OnLogicRequestSecretEndNow);
}
