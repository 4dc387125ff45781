/*
 * Shows the draw of a cart's new quality as a frame that runs over the slots and stops at the
 * result. Draw hides the confirm button and starts RunFrame, which moves the frame through
 * Highlight and at the end shows the text and the button. The result comes in as an argument; only
 * the number of laps is random.
 */
namespace Orrin.Client.Features;

/// <summary>The draw of a cart's new quality: a frame runs over all qualities, slows down and stops.</summary>
public sealed class EscortLevelUpPanel : PanelLogic
{
    private const int Qualities = (int)EscortColors.ESCORT_COLOR_END;
    private const int LastFastLap = 4;

    private int _slot;

    public void Draw(int oldQuality, int newQuality)
    {
        BindText(Need<Text>("Desc"), "", translate: false);
        Need("ConfirmBtn").Active = false;
        StopRoutines();
        // Clamped, since beyond the last slot Highlight would switch every frame off.
        StartRoutine(RunFrame(oldQuality, Math.Clamp(newQuality, 0, Qualities - 1)));
    }

    protected override void OnInit()
    {
        BindButton("CloseBtn", HideSelf);
        BindButton("ConfirmBtn", HideSelf);
    }

    protected override Button FindEnterButton() => Need<Button>("ConfirmBtn");

    /// <summary>While the frame runs, Enter mustn't open the chat.</summary>
    internal override bool TryClickEnter() => base.TryClickEnter() || !Need("ConfirmBtn").Active;

    private static string NameOf(int quality) => TextManager.GetString($"Color_{quality}");

    private IEnumerator<Wait?> RunFrame(int oldQuality, int newQuality)
    {
        // The upper bound is exclusive, so there are 6 or 7 laps. With 6, the slow lap 5 waits 5 *
        // 0.075 + 0.05 = 0.425 seconds per slot.
        int laps = Random.Shared.Next(6, 8);
        float delayPerLap = 0.15f / (laps - LastFastLap);
        // The lap only advances when _slot wraps to 0, so the last lap runs to its end.
        for (int lap = 0; lap < laps;)
        {
            Highlight(_slot);
            yield return Wait.Seconds(lap <= LastFastLap ? 0.05f : (lap * delayPerLap) + 0.05f);
            _slot = (_slot + 1) % Qualities;
            if (_slot == 0)
                lap++;
        }
        for (_slot = 0; _slot < newQuality; _slot++)
        {
            Highlight(_slot);
            yield return Wait.Seconds(0.2f);
        }
        Highlight(newQuality);
        BindText(Need<Text>("Desc"),
            UtilTools.FormatWith(TextManager.GetString("EscortLevelUpPanel_Desc"), NameOf(oldQuality), NameOf(newQuality)),
            translate: false);
        Need("ConfirmBtn").Active = true;
    }

    private void Highlight(int slot)
    {
        for (int i = 0; i < Qualities; i++)
            Need($"Slot{i}").FindBelow("Selected")!.Active = i == slot;
    }
}
