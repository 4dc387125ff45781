/*
 * Keeps the parts of a cutscene's overlay in step with the running sequence. Dialogue is a chain:
 * NextSentence adds a line, waits for its time and calls itself again, until the block fades and
 * ClearLines empties it. The waits and fades of the block are tied to the "BG" group, so stopping
 * its tweens breaks the chain. Nameplates are borrowed from a pool, follow their actors in
 * OnLateFrame and go back when removed or when the panel closes.
 */
using Orrin.Client.Quests.Talk;
using Orrin.Client.Resources;
using Orrin.Client.Units;
using Orrin.Engine.Drawing;
using Orrin.Engine.Tweens;
using Sentence = Orrin.Data.Tables.Talk;

namespace Orrin.Client.Presentation;

/// <summary>The overlay of a cutscene: its black bars, its subtitles, the names of its actors and the skip button.</summary>
public sealed class CGPanel : PanelLogic
{
    private const double BarSeconds = 2;
    private const double FadeInSeconds = 0.9;
    private const double FadeOutSeconds = 0.7;

    private readonly Dictionary<string, PlayerHeadInfoItem> _nameplates = [];
    private readonly List<Node> _lines = [];
    private IReadOnlyList<Sentence> _sentences = [];
    /// <summary>
    /// Index of the next sentence to show, not of the current one.
    /// </summary>
    private int _talkIndex;

    public void ShowSkip(bool canSkip) => Need("SkipBtn").Active = canSkip;

    /// <summary>Shows a name above an actor's head.</summary>
    public void AddHeroInfo(string name, Node headPoint)
    {
        // A second call with the same name replaces the nameplate, so the old one returns to the
        // pool instead of being lost.
        RemoveHeroInfo(name);
        if (PoolManagerUtils.PopPrefab(PoolManagerUtils.PoolKey.Prefab_HeadInfoName).OrNull() is not { } node)
            return;
        node.SetParent(Need("LowerContent"), keepWorldPlacement: false);
        node.Layer = Node.Layer;
        // A node from the pool may already carry the component, and then Init is not repeated.
        if (node.GetComponent<PlayerHeadInfoItem>() is not { } nameplate)
        {
            nameplate = node.AddComponent<PlayerHeadInfoItem>();
            nameplate.Init();
        }
        nameplate.Open(true, name, headPoint);
        _nameplates[name] = nameplate;
    }

    public void RemoveHeroInfo(string name)
    {
        // The entry goes even if the nameplate no longer exists, but then there is nothing to
        // return to the pool.
        if (!_nameplates.Remove(name, out var nameplate) || nameplate == null)
            return;
        nameplate.Close();
        PoolManagerUtils.PushPrefab(PoolManagerUtils.PoolKey.Prefab_HeadInfoName, nameplate.Node);
    }

    /// <summary>
    /// Shows sentences one below the other, in place of the current ones. All of them fade when the last one's time is over.
    /// </summary>
    public void StartDialogue(IReadOnlyList<Sentence> sentences)
    {
        // Must come first, as it stops the pending wait of the previous dialogue, which would
        // otherwise advance the new one too early.
        ClearLines();
        (_sentences, _talkIndex) = (sentences, 0);
        Need("BG").Active = true;
        // An earlier dialogue may have faded the block to 0.
        Need<OpacityGroup>("BG").Opacity = 1;
        NextSentence();
    }

    /// <summary>Moves the black bars in.</summary>
    public void TweenInBorder()
    {
        foreach (string bar in (string[])["TopBorder", "DownBorder"])
        {
            var node = Need(bar);
            node.LocalScale = node.LocalScale with { Y = 0 };
            node.TweenScaleY(1, BarSeconds);
        }
    }

    protected override void OnInit() => BindButton("SkipBtn", static () => SequenceControl.StopAllCG(resetCam: false));

    protected override void OnOpen(params object?[] args)
    {
        ClearLines();
        TweenInBorder();
    }

    protected override void OnClose(bool forceClose)
    {
        ClearLines();
        // Works on a copy of the names, because RemoveHeroInfo changes the dictionary.
        foreach (string name in _nameplates.Keys.ToArray())
            RemoveHeroInfo(name);
    }

    protected override Button FindEscapeButton() => Need<Button>("SkipBtn");

    protected override void OnLateFrame()
    {
        if (SequenceControl.Sequence is not { } sequence)
            return;
        // Without a cutscene camera the shade is 0, which clears any left from before.
        float shade = sequence.GetComponentBelow<CutsceneCamera>().OrNull()?.Shade ?? 0;
        if (Need<OpacityGroup>("Shade").Opacity != shade)
            Need<OpacityGroup>("Shade").Opacity = shade;
        if (_nameplates.Count == 0 || World.FindByTag("MainCamera").OrNull()?.GetComponent<Camera>() is not { } camera)
            return;
        var canvas = Node.GetComponent<Canvas>()!;
        // A nameplate that reports false is removed during the loop. Dictionary allows removal
        // while enumerating, but adding here would throw.
        foreach (var (name, nameplate) in _nameplates)
            if (!nameplate.CGUpdateName(camera, canvas))
                RemoveHeroInfo(name);
    }

    private void NextSentence()
    {
        var block = Need<OpacityGroup>("BG");
        if (_talkIndex >= _sentences.Count)
        {
            // Two sentences of 3 and 2 seconds start at 0 and 3, the fade begins at 5 and the
            // lines go at 5.7. An empty list fades at once.
            block.TweenOpacity(0, FadeOutSeconds).OnEnd(ClearLines);
            return;
        }

        var sentence = _sentences[_talkIndex++];
        var line = Need("Line").Copy(Need("BG"));
        _lines.Add(line);
        line.Active = true;
        // Without a role there is nothing to fill placeholders from, so the plain text is shown.
        line.GetComponent<Text>()!.Content = ObjectManager.mRole is { } role
            ? DialogueText.FormatDialogueText(sentence, role, DialogueText.ReadReplacements())
            : TextManager.GetString(sentence.Content) ?? "";
        var lineGroup = line.GetComponent<OpacityGroup>()!;
        lineGroup.Opacity = 0;
        // A sentence shorter than the fade-in, say 0.5 seconds, fades in over its own time.
        lineGroup.TweenOpacity(1, Math.Min(FadeInSeconds, sentence.Time));
        Tween.Wait(sentence.Time, block).OnEnd(NextSentence);
    }

    private void ClearLines()
    {
        Tween.Stop(Need<OpacityGroup>("BG"));
        _lines.ForEach(static line => line.Destroy());
        _lines.Clear();
        Need("BG").Active = false;
    }
}
