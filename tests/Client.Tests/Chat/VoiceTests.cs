using Orrin.Client.App;
using Orrin.Client.Features.Chat;
using Orrin.Client.Tests.Ui;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Engine.Input;

namespace Orrin.Client.Tests.Chat;

/// <summary>The button that one speaks by, on a platform with a service for it.</summary>
public sealed class VoiceTests : PanelFixture
{
    private readonly IPlatformSdk _usual = PlatformUtils.sdkMiddleware;
    private readonly Recorder _recorder = new();

    public VoiceTests()
    {
        PlatformUtils.sdkMiddleware = _recorder;
        ChatModule.ClearShowList();
        ChatModule.CurChatChannel = ChatType.Scene;
    }

    public override void Dispose()
    {
        base.Dispose();
        PlatformUtils.sdkMiddleware = _usual;
    }

    [Theory]
    [InlineData(0.1, 0, "")]
    [InlineData(0.5, 0, "Scene, sent")]
    [InlineData(0.5, 80, "Scene, forgotten")]
    [InlineData(20, 0, "Scene, sent")]
    public void SpeaksWhileItIsHeld(double seconds, float up, string heard)
    {
        UIManager.CreatePanel<ChatPanel>();
        FinishLoading();
        Wait(0.5);
        var hand = new Hand(World);
        hand.MoveTo(NodeOf(nameof(ChatPanel))!.FindBelow("VoiceBtn")!);
        hand.Press();
        Wait(seconds);
        hand.MoveBy(0, up);
        hand.Release();
        Wait(0.1);
        Assert.Equal(heard, _recorder.Heard);
    }

    private sealed class Recorder : DesktopSdk, IPlatformSdk, IVoiceService
    {
        public string Heard { get; private set; } = "";

        IVoiceService? IPlatformSdk.Voice => this;

        public void Record(ChatType channel) => Heard += channel;

        public void Stop(bool sends) => Heard += sends ? ", sent" : ", forgotten";
    }
}
