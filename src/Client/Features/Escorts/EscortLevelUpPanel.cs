namespace Orrin.Client.Features;

/// <summary>Draws the new quality of the role's van: a frame races over all of them, slows down and settles.</summary>
public sealed class EscortLevelUpPanel : PanelLogic
{
    private const int Qualities = (int)EscortColors.ESCORT_COLOR_END;
    private const int Quick = 4;

    private int _slot;

    public void Draw(int old, int better)
    {
        BindText(Need<Text>("Desc"), "", translate: false);
        Need("ConfirmBtn").Active = false;
        StopRoutines();
        StartRoutine(Race(old, Math.Clamp(better, 0, Qualities - 1)));
    }

    protected override void OnInit()
    {
        BindButton("CloseBtn", HideSelf);
        BindButton("ConfirmBtn", HideSelf);
    }

    protected override Button FindEnterButton() => Need<Button>("ConfirmBtn");

    /// <summary>While the frame still races, nobody means to write.</summary>
    internal override bool TryClickEnter() => base.TryClickEnter() || !Need("ConfirmBtn").Active;

    private static string NameOf(int quality) => TextManager.GetString($"Color_{quality}");

    private IEnumerator<Wait?> Race(int old, int better)
    {
        int laps = Random.Shared.Next(6, 8);
        float slower = 0.15f / (laps - Quick);
        for (int lap = 0; lap < laps;)
        {
            Mark(_slot);
            yield return Wait.Seconds(lap <= Quick ? 0.05f : (lap * slower) + 0.05f);
            _slot = (_slot + 1) % Qualities;
            if (_slot == 0)
                lap++;
        }
        for (_slot = 0; _slot < better; _slot++)
        {
            Mark(_slot);
            yield return Wait.Seconds(0.2f);
        }
        Mark(better);
        BindText(Need<Text>("Desc"),
            UtilTools.FormatWith(TextManager.GetString("EscortLevelUpPanel_Desc"), NameOf(old), NameOf(better)), translate: false);
        Need("ConfirmBtn").Active = true;
    }

    private void Mark(int slot)
    {
        for (int i = 0; i < Qualities; i++)
            Need($"Slot{i}").FindBelow("Selected")!.Active = i == slot;
    }
}
