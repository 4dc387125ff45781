using Orrin.Client.MainView.Photos;
using Orrin.Client.Units;

namespace Orrin.Client.Quests.Talk;

/// <summary>What an NPC says by itself: one line in each period, and the lines that the server asks for.</summary>
public sealed class CNpcTalk(CNpcObject npc)
{
    public enum NpcTalkTye
    {
        Auto = 1,

        /// <summary>Only says what the server asks for.</summary>
        Hp = 2,
    }

    public enum NpcTye
    {
        /// <summary>Whenever it likes.</summary>
        Self = 1,

        /// <summary>By turns with others.</summary>
        Control = 2,
    }

    private const int MostWeight = 1000;
    private const int Greetings = 6;

    private NpcTalkTpl? _row;
    private int[] _weights = [];
    private string _periodTimer = "";
    private string _lineTimer = "";
    private string _hideTimer = "";

    /// <summary>Where lines are shown; null while nobody could read them.</summary>
    [LiveResult]
    internal static PlayerHeadPanel? Plates => ObjectManager.mRole?.mPlayerHeadPanel;

    public void StartTalk(string uid)
    {
        _row = CNpcObject.FindTalk(npc.mNpcInfo?.ID ?? "");
        _periodTimer = $"NpcTimerTalk{uid}";
        _lineTimer = $"NpcTimerTalkDelay{uid}";
        _hideTimer = $"NpcTimerTalkHideDelay{uid}";
        _weights = new int[_row?.NpcTalkArr.Length ?? 0];
        Array.Fill(_weights, 1);
        OnShow();
    }

    public void OnShow()
    {
        if (_row is { TalkType: (short)NpcTalkTye.Auto } row && _weights.Length > 0 && !TimerManager.IsHaveTimer(_periodTimer))
            TimerManager.AddTimerRepeat(_periodTimer, row.TalkCD,
                _ => TimerManager.AddTimer(_lineTimer, Random.Shared.Next(row.TalkCD / 2), _ => Talk()));
    }

    public void OnHide()
    {
        StopTalk(npc);
        Plates?.RemoveTalkInfo(npc.mstrIdent);
    }

    public void StopTalk(CNpcObject cnpc)
    {
        TimerManager.Destroy(_periodTimer);
        TimerManager.Destroy(_lineTimer);
        TimerManager.Destroy(_hideTimer);
    }

    /// <summary>Says something to the player, who has spoken to it: a line of its own, or else what everybody says.</summary>
    public static void Greet(CNpcObject npc)
    {
        if (npc.cNpcTalk is { _weights.Length: > 0 } own)
        {
            own.Say(own._row!.NpcTalkArr[own.ChooseLine()]);
            return;
        }
        string[] lines = CNpcObject.FindTalk(npc.mNpcInfo?.ID ?? "")?.NpcTalkArr ?? [];
        new CNpcTalk(npc) { _hideTimer = $"NpcTimerTalkHideDelay{npc.mstrIdent}" }
            .Say(lines.Length > 0 ? lines[Random.Shared.Next(lines.Length)] : $"greet_{Random.Shared.Next(1, Greetings + 1)}");
    }

    /// <summary>Says one of its special lines.</summary>
    public void ShowTalk(int index)
    {
        if (_row is { } row && index >= 0 && index < row.SpeNpcTalkArr.Length)
            Say(row.SpeNpcTalkArr[index]);
    }

    private void Talk()
    {
        if (!PhotoMode.bStartPhotoing)
            Say(_row!.NpcTalkArr[ChooseLine()]);
    }

    private void Say(string line)
    {
        if (Plates is not { } plates)
            return;
        plates.AddTalkInfo(npc, TextManager.GetNpcTalkString(line)!);
        TimerManager.AddTimer(_hideTimer, CNpcTalkControl.TalkHideDelay, _ => Plates?.RemoveTalkInfo(npc.mstrIdent));
    }

    /// <summary>Lines that were not said for a while are more likely.</summary>
    private int ChooseLine()
    {
        int draw = Random.Shared.Next(_weights.Sum());
        int chosen = 0;
        while (draw >= _weights[chosen])
            draw -= _weights[chosen++];

        for (int line = 0; line < _weights.Length; line++)
        {
            if (line != chosen)
                _weights[line] = _weights[line] >= MostWeight ? 1 : _weights[line] + 1;
        }
        return chosen;
    }
}
