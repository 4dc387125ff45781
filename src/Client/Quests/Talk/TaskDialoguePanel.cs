/*
 * Plays one dialogue at a time: Play resets what the last one left, loads its sentences by talkId,
 * then shows either a timed introduction of the NPC or the first sentence. NextSentence walks
 * _talkIndex through _sentences, driven by clicks, the leap key or the countdown in OnFrame, and
 * ends the dialogue after the last one. A sentence with options sets _question, which holds all
 * three back until Answer clears it. Restore undoes view, voice, timer and hidden windows, both
 * before a new dialogue and on close.
 */
using Orrin.Client.Features.Friends;
using Orrin.Client.Presentation;
using Orrin.Engine.Tweens;
using Sentence = Orrin.Data.Tables.Talk;

namespace Orrin.Client.Quests.Talk;

/// <summary>Shows a dialogue sentence by sentence.</summary>
public sealed class TaskDialoguePanel : PanelLogic
{
    private const string IntroductionTimer = nameof(IntroductionTimer);
    private const double IntroductionSeconds = 3;
    private const double SlideSeconds = 0.3;
    private const double FadeSeconds = 0.18;
    private const float HiddenY = -220;

    private readonly DialogueView _view = new();
    private readonly List<Node> _options = [];

    /// <summary>The key for leaps, which is free while the main window is hidden.</summary>
    private readonly GameKey _nextKey = GameKey.Find("Leap")!;

    /// <summary>The keys of skills choose an answer.</summary>
    private readonly GameKey[] _answerKeys = [.. Enumerable.Range(1, 4).Select(static number => GameKey.Find($"Skill{number}")!)];
    private Dictionary<string, string> _replaceText = [];
    private Dialogue? _dialogue;
    private Sentence[] _sentences = [];
    private Sentence? _question;
    private int _talkIndex;
    private float _fTimeCounter;
    /// <summary>
    /// True while this panel owes a VisibleCG(false) for its VisibleCG(true), so Restore leaves the
    /// windows alone after a dialogue with isShowCg.
    /// </summary>
    private bool _hidesWindows;
    private string _voice = "";

    /// <summary>The node of the speaker, the dialogue's <see cref="Dialogue.npcId"/>.</summary>
    [LiveResult]
    public Node? npc1 => _view.Speaker;

    private static CGameObject? Role => ObjectManager.mRole;

    [OpenWith]
    public void Play(Dialogue talk)
    {
        // Comes before the new state is set, since it would clear that too, and stops a dialogue
        // that may still be running.
        Restore();
        _dialogue = talk;
        Need("Top").Active = !talk.isShowCg;
        Need("SkipBtn").Active = !talk.b_Auto;
        Need("IntroduceInfo").Active = Need("Dialog").Active = false;
        // A missing table, a missing row and an empty list all end here. EndDialogue still invokes
        // callFunction, so a caller that waits for it goes on.
        if (TemplateManager.GetTemplateData<DialogueData>()?.Find(talk.talkId) is not { TalkDataList: { Count: > 0 } sentences } row)
        {
            LogSystem.LogError("Do Not Have This ID In dialogdata:", talk.talkId);
            EndDialogue();
            return;
        }
        (_sentences, _talkIndex) = ([.. sentences], 0);
        UIManager.HidePanel<TaskPanel>();
        if (!talk.isShowCg)
        {
            _hidesWindows = true;
            UIManager.VisibleCG(true);
            Run(() => _view.Begin(talk, row), PlayVoice);
        }
        if (row.NickName.Length > 0 && row.NPCName.Length > 0)
            Introduce(talk.npcId);
        else
            InitDialogue();
    }

    /// <summary>
    /// Keeps the dialogue in a local, because closing clears the field and the callback must
    /// survive that. The callback runs last, so that it can start another dialogue without this
    /// close undoing it. A second call finds null and invokes nothing.
    /// </summary>
    public void EndDialogue()
    {
        var talk = _dialogue;
        _dialogue = null;
        HideSelf();
        talk?.callFunction?.Invoke();
    }

    protected override void OnInit()
    {
        _replaceText = DialogueText.ReadReplacements();
        BindButton("SkipBtn", EndDialogue);
        BindButton(Need<Button>("Button"), Continue, ButtonAniType.none);
    }

    protected override void OnClose(bool forceClose)
    {
        _dialogue = null;
        SequenceControl.Play();
        Restore();
    }

    protected override Button FindEnterButton() => Need<Button>("Button");

    protected override Button FindEscapeButton() => Need<Button>("SkipBtn");

    protected override void OnFrame()
    {
        float seconds = (float)World.Clock.RealFrameTime;
        _view.Advance(seconds);
        // Dialog is inactive during the introduction, so neither the keys nor the countdown act
        // until InitDialogue shows it.
        if (_dialogue == null || !Need("Dialog").Active)
            return;
        // A key counts only if it has an option: with two options the third key gives index 2,
        // fails the count check, and the leap key is tested instead.
        if (_question != null && Array.FindIndex(_answerKeys, static key => key.WasPressed) is >= 0 and int answer
            && answer < _options.Count)
            TryClick(_options[answer].GetComponent<Button>());
        else if (_nextKey.WasPressed)
            TryClick(FindEnterButton());
        else if ((_dialogue.b_Auto || _dialogue.b_TaskAuto) && _question == null && (_fTimeCounter -= seconds) < 0)
            NextSentence();
    }

    private void Restore()
    {
        TimerManager.Destroy(IntroductionTimer);
        ClearOptions();
        Run(_view.End, StopVoice);
        if (!_hidesWindows)
            return;
        _hidesWindows = false;
        UIManager.VisibleCG(false);
    }

    /// <summary>
    /// Does nothing in a b_Auto dialogue, during a question or without a dialogue. With b_TaskAuto,
    /// clicks work beside the countdown.
    /// </summary>
    internal void Continue()
    {
        if (_dialogue is { b_Auto: false } && _question == null)
            NextSentence();
    }

    private void Introduce(string npcId)
    {
        Need("IntroduceInfo").Active = true;
        // The text keys join line and id: npc_abbot looks up ShowTitlenpc_abbot, ShowNamenpc_abbot
        // and so on.
        foreach (string line in (string[])["Title", "Name", "Skill", "History"])
            Need<Text>($"IntroduceInfo/{line}").Content = TextManager.GetNameString($"Show{line}{npcId}");
        // The second table is consulted only if the first has no row, not if that row's FightPower
        // is empty.
        string power = (TemplateManager.GetTemplateData<NpcClientData>()
            ?.Find(npcId) ?? TemplateManager.GetTemplateData<NpcFuncClientData>()?.Find(npcId))?.FightPower ?? "";
        Need("IntroduceInfo/Fight").Active = power.Length > 0;
        Need<Text>("IntroduceInfo/Fight").Content = TextManager.GetString("PlayerMainPanel_FightValue") + power;
        // Restore destroys this timer, so closing within the three seconds can't start the
        // sentences afterwards.
        TimerManager.AddDelayTimer(IntroductionTimer, IntroductionSeconds, _ => InitDialogue());
    }

    private void InitDialogue()
    {
        Need("IntroduceInfo").Active = false;
        Need("Dialog").Active = true;
        var bottom = Need("Bottom").Area!;
        bottom.AnchoredPosition = bottom.AnchoredPosition with { Y = HiddenY };
        bottom.TweenAnchoredY(0, SlideSeconds);
        NextSentence();
    }

    private void NextSentence()
    {
        if (_talkIndex >= _sentences.Length)
        {
            EndDialogue();
            return;
        }
        var sentence = _sentences[_talkIndex++];
        if (sentence.Sound.Length > 0)
            SoundControl.PlayObjectAudio(Role?.mVisualTrans, sentence.Sound, bCGAudio: false);
        // OnFrame waits for a value below zero: with a Time of 2 and frames of 0.5 seconds, an
        // automatic dialogue reaches 0 on the fourth frame and moves on at the fifth.
        _fTimeCounter = sentence.Time;
        Say(SpeakerOf(sentence), sentence, "");
        if (sentence.Options.Length > 0)
            Ask(sentence);
    }

    /// <summary>The speaker's name; empty for the player.</summary>
    private static string SpeakerOf(Sentence sentence)
    {
        if (sentence.Name is not ("@Master" or "@Apprentice"))
            return sentence.Name;
        string partner = ObjectManager.mRole?.Get<Mentoring>().maDialogName ?? "";
        var bonds = ObjectManager.mRole?.Get<Mentoring>().masterApprenticeReccord;
        // The player is the master if the partner is their apprentice, and the apprentice if the
        // partner is their master. Without such a bond the partner speaks.
        bool isPlayer = sentence.Name == "@Master" ? bonds?.IsApprentice(partner) == true : bonds?.IsMyMaster(partner) == true;
        return isPlayer ? "" : partner;
    }

    private void Say(string speaker, Sentence sentence, string answer)
    {
        bool isPlayer = speaker.Length == 0;
        string color = GameConfigManager.GetStrVal(isPlayer ? "TalkColor_Role" : "TalkColor_Others");
        Need("Name_BgL").Active = isPlayer;
        Need("Name_BgR").Active = !isPlayer;
        Need<Text>(isPlayer ? "Text_nameL" : "Text_nameR").Content =
            $"<color=#{color}>{Text.Escape(isPlayer ? Role?.Name ?? "" : speaker)}</color>";
        Need<Text>("Text_dialogue").Content = DialogueText.FormatDialogueText(sentence, Role, _replaceText, answer);
        var page = Need("BottomContent").GetOrAddComponent<OpacityGroup>();
        // A fade still running from the previous sentence would compete with the new one over
        // Opacity.
        Tween.Stop(page);
        page.Opacity = 0;
        page.TweenOpacity(1, FadeSeconds);
    }

    private void Ask(Sentence sentence)
    {
        // Must come before _question is set, because it resets that field to null.
        ClearOptions();
        _question = sentence;
        // Options of "yes:no" give two buttons, in the order of _answerKeys. From the fifth on
        // they have no key and need a click.
        string[] answers = sentence.Options.Split(':');
        for (int i = 0; i < answers.Length; i++)
        {
            string answer = answers[i];
            var option = Need("Option").Copy(Need("Options"));
            option.Active = true;
            option.Find("Nation1")!.Active = i == 0;
            option.Find("Nation0")!.Active = i != 0;
            option.Find("Text")!.GetComponent<Text>()!.Content = DialogueText.FormatDialogueText(sentence, Role, _replaceText, answer);
            option.Find("Key")!.GetComponent<Text>()!.Content = i < _answerKeys.Length ? _answerKeys[i].Label : "";
            BindButton(option.GetComponent<Button>(), () => Answer(answer));
            _options.Add(option);
        }
        Need("Options").Active = true;
        Need("Hint").Active = false;
    }

    /// <summary>The player says the answer. It doesn't change what follows.</summary>
    private void Answer(string answer)
    {
        // The local outlives ClearOptions, which clears the field. Once a question is answered,
        // further clicks end here.
        if (_question is not { } sentence)
            return;
        ClearOptions();
        // Restarts the countdown, so that an automatic dialogue shows the answer for the
        // sentence's full Time.
        _fTimeCounter = sentence.Time;
        Say("", sentence, answer);
    }

    private void ClearOptions()
    {
        _question = null;
        _options.ForEach(static option => option.Destroy());
        _options.Clear();
        Need("Options").Active = false;
        Need("Hint").Active = true;
    }

    private void PlayVoice()
    {
        if (_dialogue is not { } talk)
            return;
        string[] voices = TemplateManager.GetTemplateData<NpcSoundsData>()?.Find(talk.npcId)?.soundId ?? [];
        // The dialogue's own sound comes first, then a random voice of the NPC. With neither,
        // _voice is empty and StopVoice leaves the background volume as it is.
        _voice = talk.sound.Length > 0 ? talk.sound : voices.Length > 0 ? voices[Random.Shared.Next(voices.Length)] : "";
        if (_voice.Length > 0)
            SoundControl.PlayObjectAudio(Role?.mVisualTrans, _voice, bCGAudio: false);
    }

    private void StopVoice()
    {
        if (_voice.Length > 0)
            SoundControl.RecoverBGVolume();
        _voice = "";
    }
}
