namespace Orrin.Client.Features.Dungeons;

/// <summary>The time until the result of a won dungeon is shown, usually with a button to see it now.</summary>
public sealed class SecretCountDownPanel : PanelLogic
{
    private const int KindWithoutEarlyEnd = 3;

    [OpenWith]
    public void StartCountDown(int kind, int seconds)
    {
        Need("BtnEndNow").Active = kind != KindWithoutEarlyEnd;
        CountDown.Start(Need<Text>("Seconds"), seconds, static remaining => $"{remaining}", HideSelf);
    }

    protected override void OnInit() => BindButton("BtnEndNow", SecretScenes.OnLogicRequestSecretEndNow);
}
