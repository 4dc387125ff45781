using Orrin.Client.App;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows.Pointers;

namespace Orrin.Client.Features.Chat;

/// <summary>
/// Lets the player speak into the open channel as long as he holds it; whoever slides up from it has thought better of it. It shows on
/// platforms that have an <see cref="IVoiceService"/>.
/// </summary>
public sealed class VoiceBtn : PointerTarget
{
    /// <summary>In seconds: a shorter press was none.</summary>
    private const double LeastHold = 0.2;

    private const float WayOut = 60;

    private IVoiceService? _service;
    private double? _pressed;
    private float _moveY;

    public override void OnPointerDown(PointerEvent pointer)
    {
        if (ChatModule.GetTimeDown() is >= 0 and var seconds)
            SystemText.ShowNoneSystemText(UtilTools.FormatWith(TextManager.GetUIString("ChatPanelVoiceChannelCD"), seconds), true);
        else
            (_pressed, _moveY) = (World.Clock.RealTime, pointer.Position.Y);
    }

    public override void OnDrag(PointerEvent pointer)
    {
        if (pointer.Position.Y - _moveY >= WayOut * Screen.Scale)
            End(isMeant: false);
    }

    public override void OnPointerUp(PointerEvent pointer) => End(isMeant: true);

    public override void OnCancel(PointerEvent pointer) => End(isMeant: false);

    protected override void OnFrame()
    {
        double held = World.Clock.RealTime - (_pressed ?? double.PositiveInfinity);
        if (held >= LeastHold + SystemText.VoiceSeconds)
            End(isMeant: true);
        else if (held >= LeastHold && _service == null && ChatModule.CurChatChannel != ChatType.None)
            Begin();
    }

    protected override void OnDisabled() => End(isMeant: false);

    private void Begin()
    {
        _service = PlatformUtils.sdkMiddleware.Voice;
        _service?.Record(ChatModule.CurChatChannel);
        SystemText.ShowVoiceTip(true);
    }

    private void End(bool isMeant)
    {
        _pressed = null;
        if (_service == null)
            return;
        _service.Stop(isMeant);
        _service = null;
        SystemText.ShowVoiceTip(false);
    }
}
