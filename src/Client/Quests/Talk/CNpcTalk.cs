using Orrin.Client.MainView.Photos;
using Orrin.Client.Units;

namespace Orrin.Client.Quests.Talk;

/// <summary>The lines that an NPC says above its head: one in each period, those that the server requests, and greetings.</summary>
public sealed class CNpcTalk(CNpcObject npc)
{
    public enum NpcTalkTye
    {
        Auto = 1,

        /// <summary>Never talks by itself.</summary>
        Hp = 2,
    }

    public enum NpcTye
    {
        /// <summary>Independently of others.</summary>
        Self = 1,

        /// <summary>In turns with others, see <see cref="CNpcTalkControl"/>.</summary>
        Control = 2,
    }

    private const int MaxWeight = 1000;
    private const int GreetingCount = 6;

    private NpcTalkTpl? _row;
    private int[] _weights = [];
    private string _periodTimer = "";
    private string _lineTimer = "";
    private string _hideTimer = "";

    /// <summary>The window that shows the lines; null while it isn't open.</summary>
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

    /// <summary>Answers a player who talks to the NPC: with a line of its own, or else with a common greeting.</summary>
    public static void Greet(CNpcObject npc)
    {
        if (npc.cNpcTalk is { _weights.Length: > 0 } talk)
        {
            talk.Say(talk._row!.NpcTalkArr[talk.ChooseLine()]);
            return;
        }
        string[] lines = CNpcObject.FindTalk(npc.mNpcInfo?.ID ?? "")?.NpcTalkArr ?? [];
        new CNpcTalk(npc) { _hideTimer = $"NpcTimerTalkHideDelay{npc.mstrIdent}" }
            .Say(lines.Length > 0 ? lines[Random.Shared.Next(lines.Length)] : $"greet_{Random.Shared.Next(1, GreetingCount + 1)}");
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

    /// <summary>Lines that aren't chosen become more likely. After <see cref="MaxWeight"/>, they start again at 1.</summary>
    private int ChooseLine()
    {
        int draw = Random.Shared.Next(_weights.Sum());
        int chosen = 0;
        while (draw >= _weights[chosen])
            draw -= _weights[chosen++];

        for (int line = 0; line < _weights.Length; line++)
        {
            if (line != chosen)
                _weights[line] = _weights[line] >= MaxWeight ? 1 : _weights[line] + 1;
        }
        return chosen;
    }
}
