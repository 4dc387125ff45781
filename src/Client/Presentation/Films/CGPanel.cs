/*
 * Runs the overlay of a film, which has three separate jobs. Name plates come from a pool, are
 * kept by actor in _heroInfos, and are updated in OnLateFrame until one reports false. Sentences
 * run as a chain: StartDialogue shows the first, and a wait on the BG block calls NextSentence for
 * each further one and at last for the fade. OnLateFrame also copies the film camera's shade.
 * Opening and closing both clear the lines, and closing gives the plates back as well.
 */
using Orrin.Client.Quests.Talk;
using Orrin.Client.Resources;
using Orrin.Client.Units;
using Orrin.Engine.Drawing;
using Orrin.Engine.Tweens;
using Sentence = Orrin.Data.Tables.Talk;

namespace Orrin.Client.Presentation;

/// <summary>What lies over the picture of a film: its dark edges, its words, the names of its actors, and the way out.</summary>
public sealed class CGPanel : PanelLogic
{
    private const double EdgeSeconds = 2;
    private const double Appearing = 0.9;
    private const double Fading = 0.7;

    private readonly Dictionary<string, PlayerHeadInfoItem> _heroInfos = [];
    private readonly List<Node> _lines = [];
    private IReadOnlyList<Sentence> _sentences = [];
    private int _talkIndex;

    public void ShowSkip(bool canSkip) => Need("SkipBtn").Active = canSkip;

    /// <summary>Gives an actor a name over his head.</summary>
    public void AddHeroInfo(string name, Node headPoint)
    {
        // A second plate under the same name would replace the first in the dictionary, and the
        // first would then never return to the pool.
        RemoveHeroInfo(name);
        if (PoolManagerUtils.PopPrefab(PoolManagerUtils.PoolKey.Prefab_HeadInfoName).OrNull() is not { } node)
            return;
        node.SetParent(Need("LowerContent"), keepWorldPlacement: false);
        node.Layer = Node.Layer;
        // A node from the pool may still carry its plate from earlier use, so Init runs just when
        // the component is added.
        if (node.GetComponent<PlayerHeadInfoItem>() is not { } plate)
        {
            plate = node.AddComponent<PlayerHeadInfoItem>();
            plate.Init();
        }
        plate.Open(true, name, headPoint);
        _heroInfos[name] = plate;
    }

    public void RemoveHeroInfo(string name)
    {
        if (!_heroInfos.Remove(name, out var plate) || plate == null)
            return;
        plate.Close();
        PoolManagerUtils.PushPrefab(PoolManagerUtils.PoolKey.Prefab_HeadInfoName, plate.Node);
    }

    /// <summary>
    /// Lets sentences appear below each other, in place of those that are there. The last one stays as long as the others.
    /// </summary>
    public void StartDialogue(IReadOnlyList<Sentence> sentences)
    {
        // Must come first, as it stops a running chain and hides BG, which is shown again below.
        // The opacity is reset because an earlier dialogue may have faded it to 0.
        ClearLines();
        (_sentences, _talkIndex) = (sentences, 0);
        Need("BG").Active = true;
        Need<OpacityGroup>("BG").Opacity = 1;
        NextSentence();
    }

    /// <summary>Lets the dark edges come in.</summary>
    public void TweenInBorder()
    {
        foreach (string edge in (string[])["TopBorder", "DownBorder"])
        {
            var node = Need(edge);
            node.LocalScale = node.LocalScale with { Y = 0 };
            node.TweenScaleY(1, EdgeSeconds);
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
        foreach (string name in _heroInfos.Keys.ToArray())
            RemoveHeroInfo(name);
    }

    protected override Button FindEscapeButton() => Need<Button>("SkipBtn");

    protected override void OnLateFrame()
    {
        if (SequenceControl.Sequence is not { } sequence)
            return;
        float shade = sequence.GetComponentBelow<FilmCamera>().OrNull()?.Shade ?? 0;
        if (Need<OpacityGroup>("Shade").Opacity != shade)
            Need<OpacityGroup>("Shade").Opacity = shade;
        if (_heroInfos.Count == 0 || World.FindByTag("MainCamera").OrNull()?.GetComponent<Camera>() is not { } camera)
            return;
        var canvas = Node.GetComponent<Canvas>()!;
        // Dictionary.Remove leaves a running enumeration valid, so plates can be removed inside
        // the loop.
        foreach (var (name, plate) in _heroInfos)
            if (!plate.CGUpdateName(camera, canvas))
                RemoveHeroInfo(name);
    }

    private void NextSentence()
    {
        var block = Need<OpacityGroup>("BG");
        // Reached after the last sentence's time, or at once for an empty list. Sentences of 2 and
        // 3 seconds appear at 0 and 2, and the block fades from 5 to 5.7.
        if (_talkIndex >= _sentences.Count)
        {
            block.TweenOpacity(0, Fading).OnEnd(ClearLines);
            return;
        }

        var sentence = _sentences[_talkIndex++];
        var line = Need("Line").Copy(Need("BG"));
        _lines.Add(line);
        line.Active = true;
        line.GetComponent<Text>()!.Content = ObjectManager.mRole is { } role
            ? DialogueText.FormatDialogueText(sentence, role, DialogueText.ReadReplacements())
            : TextManager.GetString(sentence.Content) ?? "";
        var ink = line.GetComponent<OpacityGroup>()!;
        ink.Opacity = 0;
        // The limit lets a sentence shorter than Appearing become fully opaque by the time its
        // turn ends.
        ink.TweenOpacity(1, Math.Min(Appearing, sentence.Time));
        // Tied to the block, so that Tween.Stop in ClearLines ends the chain; otherwise an old
        // wait would bring on sentences of a new dialogue too early.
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
