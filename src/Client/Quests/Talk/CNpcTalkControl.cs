/*
 * Runs a clock of turns for the NPCs that are registered here. OnFrame starts a turn every 8
 * seconds or so, lets StartTurn show the lines after a random pause, and hides them through
 * ClearNTList after TalkHideDelay. The ids of those who spoke are kept in a list, so their lines
 * can be hidden even if the NPCs have been removed meanwhile.
 */
using Orrin.Client.MainView.Photos;

namespace Orrin.Client.Quests.Talk;

/// <summary>Lets NPCs of the type <see cref="CNpcTalk.NpcTye.Control"/> talk in turns, one or two at a time.</summary>
public sealed class CNpcTalkControl : Component
{
    private const double TurnSeconds = 8;
    private const double MaxPauseSeconds = 5;
    private const int MaxSpeakers = 2;

    private readonly Dictionary<string, CNpcObject> _npcs = [];
    private readonly List<string> _speakers = [];
    private double _turnStart;
    /// <summary>
    /// Infinity means that nothing is scheduled, so the comparison in OnFrame stays false.
    /// </summary>
    private double _talkTime = double.PositiveInfinity;
    private double _hideTime = double.PositiveInfinity;

    /// <summary>For how many seconds a line is shown.</summary>
    public static int TalkHideDelay => GameConfigManager.GetIntVal("EscortAnswerTalkCD");

    public void AddNpcToDic(CNpcObject npc)
    {
        // An NPC without an id is ignored, and a second one with the same id doesn't replace the
        // first.
        if (npc.mstrIdent.Length > 0)
            _npcs.TryAdd(npc.mstrIdent, npc);
    }

    public void DelNpcFromDic(CNpcObject npc) => _npcs.Remove(npc.mstrIdent);

    /// <summary>Hides the lines of this turn.</summary>
    public void ClearNTList()
    {
        foreach (string speaker in _speakers)
            CNpcTalk.Plates?.RemoveTalkInfo(speaker);
        _speakers.Clear();
    }

    protected override void OnCreated() => Instance.Set(this);

    protected override void OnFrame()
    {
        double now = World.Clock.RealTime;
        if (now - _turnStart > TurnSeconds)
        {
            _turnStart = now;
            // For example, a turn that starts at 100 talks between 100 and 105, and the next one
            // starts after 108.
            _talkTime = now + (Random.Shared.NextDouble() * MaxPauseSeconds);
        }
        if (now >= _talkTime)
        {
            _talkTime = double.PositiveInfinity;
            _hideTime = now + TalkHideDelay;
            StartTurn();
        }
        if (now >= _hideTime)
        {
            _hideTime = double.PositiveInfinity;
            ClearNTList();
        }
    }

    protected override void OnDestroyed() => ClearNTList();

    private void StartTurn()
    {
        // A turn that can't be shown is dropped, not retried; the next one comes at its usual
        // time.
        if (_npcs.Count == 0 || PhotoMode.bStartPhotoing || CNpcTalk.Plates is not { } plates)
            return;
        // Sorting by random numbers shuffles the NPCs. Next(2) + 1 then takes one or two of them.
        foreach (var npc in _npcs.Values.OrderBy(static _ => Random.Shared.Next()).Take(Random.Shared.Next(MaxSpeakers) + 1))
        {
            // An NPC without lines still uses up its place, so a turn may have fewer speakers or
            // none.
            if (CNpcObject.FindTalk(npc.mNpcInfo?.ID ?? "")?.NpcTalkArr is not { Length: > 0 } lines)
                continue;
            plates.AddTalkInfo(npc, TextManager.GetNpcTalkString(lines[Random.Shared.Next(lines.Length)])!);
            _speakers.Add(npc.mstrIdent);
        }
    }
}
