/*
 * Follows one press from start to end. A press sets the time and height, OnFrame starts the
 * recording once the press has lasted long enough, and StopRecording ends it by sending or
 * discarding. Release and the time limit send; dragging up, cancelling and disabling discard.
 */
using Orrin.Client.App;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows.Pointers;

namespace Orrin.Client.Features.Chat;

/// <summary>Records a voice message for the open channel. Hidden without an <see cref="IVoiceService"/>.</summary>
public sealed class VoiceBtn : PointerTarget
{
    /// <summary>Shorter presses are ignored.</summary>
    private const double MinHoldSeconds = 0.2;

    /// <summary>How far up a drag discards the message, in pixels at the system's normal scale.</summary>
    private const float CancelDistance = 60;

    private IVoiceService? _service;
    /// <summary>
    /// Null while no press counts, which OnFrame turns into a hold of minus infinity, so neither of
    /// its limits is reached.
    /// </summary>
    private double? _pressTime;
    private float _startY;

    public override void OnPointerDown(PointerEvent pointer)
    {
        if (ChatModule.GetTimeDown() is >= 0 and var seconds)
            SystemText.ShowNoneSystemText(UtilTools.FormatWith(TextManager.GetUIString("ChatPanelVoiceChannelCD"), seconds), true);
        else
            (_pressTime, _startY) = (World.Clock.RealTime, pointer.Position.Y);
    }

    public override void OnDrag(PointerEvent pointer)
    {
        // At a scale of 2 the finger must move up 120 pixels.
        if (pointer.Position.Y - _startY >= CancelDistance * Screen.Scale)
            StopRecording(sends: false);
    }

    public override void OnPointerUp(PointerEvent pointer) => StopRecording(sends: true);

    public override void OnCancel(PointerEvent pointer) => StopRecording(sends: false);

    protected override void OnFrame()
    {
        double held = World.Clock.RealTime - (_pressTime ?? double.PositiveInfinity);
        // The hold includes the 0.2 seconds before recording starts, so these are added to the
        // limit to allow the full VoiceSeconds.
        if (held >= MinHoldSeconds + SystemText.VoiceSeconds)
            StopRecording(sends: true);
        else if (held >= MinHoldSeconds && _service == null && ChatModule.CurChatChannel != ChatType.None)
            StartRecording();
    }

    protected override void OnDisabled() => StopRecording(sends: false);

    private void StartRecording()
    {
        _service = PlatformUtils.sdkMiddleware.Voice;
        _service?.Record(ChatModule.CurChatChannel);
        SystemText.ShowVoiceTip(true);
    }

    private void StopRecording(bool sends)
    {
        // Cleared even if nothing was recorded; otherwise a short tap would start recording after
        // its release.
        _pressTime = null;
        if (_service == null)
            return;
        _service.Stop(sends);
        _service = null;
        SystemText.ShowVoiceTip(false);
    }
}
