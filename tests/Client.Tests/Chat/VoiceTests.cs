/*
 * Presses the chat panel's voice button with a simulated hand and checks what reaches the voice
 * service. The constructor swaps the shared platform SDK for a recorder, which appends starts and
 * stops to one string, and Dispose puts the earlier SDK back.
 */
using Orrin.Client.App;
using Orrin.Client.Features.Chat;
using Orrin.Client.Tests.Ui;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Engine.Input;

namespace Orrin.Client.Tests.Chat;

/// <summary>The button for voice messages, on a platform with a voice service.</summary>
public sealed class VoiceTests : PanelFixture
{
    /// <summary>
    /// Field initialisers run before the constructor body, so this still reads the SDK from before
    /// the swap.
    /// </summary>
    private readonly IPlatformSdk _defaultSdk = PlatformUtils.sdkMiddleware;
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
        PlatformUtils.sdkMiddleware = _defaultSdk;
    }

    /// <summary>
    /// A press of 0.1 s records nothing, while 0.5 s is enough. Moving the hand by 80 before the
    /// release cancels the message.
    /// </summary>
    [Theory]
    [InlineData(0.1, 0, "")]
    [InlineData(0.5, 0, "Scene, sent")]
    [InlineData(0.5, 80, "Scene, cancelled")]
    [InlineData(20, 0, "Scene, sent")]
    public void RecordsWhileTheButtonIsHeld(double seconds, float distance, string expected)
    {
        UIManager.CreatePanel<ChatPanel>();
        FinishLoading();
        Wait(0.5);
        var hand = new Hand(World);
        hand.MoveTo(NodeOf(nameof(ChatPanel))!.FindBelow("VoiceBtn")!);
        hand.Press();
        Wait(seconds);
        hand.MoveBy(0, distance);
        hand.Release();
        Wait(0.1);
        Assert.Equal(expected, _recorder.Recorded);
    }

    private sealed class Recorder : DesktopSdk, IPlatformSdk, IVoiceService
    {
        public string Recorded { get; private set; } = "";

        IVoiceService? IPlatformSdk.Voice => this;

        public void Record(ChatType channel) => Recorded += channel;

        public void Stop(bool sends) => Recorded += sends ? ", sent" : ", cancelled";
    }
}
