using Orrin.Client.MainView.Photos;

namespace Orrin.Client.Quests.Talk;

/// <summary>Lets people in the scene talk by turns, one or two at a time.</summary>
public sealed class CNpcTalkControl : Component
{
    private const double TurnSeconds = 8;
    private const double LongestPause = 5;
    private const int MostSpeakers = 2;

    private readonly Dictionary<string, CNpcObject> _people = [];
    private readonly List<string> _speakers = [];
    private double _turnStart;
    private double _talkTime = double.PositiveInfinity;
    private double _silenceTime = double.PositiveInfinity;

    /// <summary>For how many seconds a line can be read.</summary>
    public static int TalkHideDelay => GameConfigManager.GetIntVal("EscortAnswerTalkCD");

    public void AddNpcToDic(CNpcObject npc)
    {
        if (npc.mstrIdent.Length > 0)
            _people.TryAdd(npc.mstrIdent, npc);
    }

    public void DelNpcFromDic(CNpcObject npc) => _people.Remove(npc.mstrIdent);

    /// <summary>Whoever spoke in this turn falls silent.</summary>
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
            _talkTime = now + (Random.Shared.NextDouble() * LongestPause);
        }
        if (now >= _talkTime)
        {
            _talkTime = double.PositiveInfinity;
            _silenceTime = now + TalkHideDelay;
            TakeTurn();
        }
        if (now >= _silenceTime)
        {
            _silenceTime = double.PositiveInfinity;
            ClearNTList();
        }
    }

    protected override void OnDestroyed() => ClearNTList();

    private void TakeTurn()
    {
        if (_people.Count == 0 || PhotoMode.bStartPhotoing || CNpcTalk.Plates is not { } plates)
            return;
        foreach (var npc in _people.Values.OrderBy(static _ => Random.Shared.Next()).Take(Random.Shared.Next(MostSpeakers) + 1))
        {
            if (CNpcObject.FindTalk(npc.mNpcInfo?.ID ?? "")?.NpcTalkArr is not { Length: > 0 } lines)
                continue;
            plates.AddTalkInfo(npc, TextManager.GetNpcTalkString(lines[Random.Shared.Next(lines.Length)])!);
            _speakers.Add(npc.mstrIdent);
        }
    }
}
