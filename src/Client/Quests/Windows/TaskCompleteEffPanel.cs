/*
 * Show fills the card in one go: it clears what an earlier call left, puts up an effect or a
 * picture, adds one text per line of the description and starts the closing timer. An effect
 * arrives later through AttachEffect, which checks it against _card and keeps it in _effect. Show
 * and OnClose both release the effect and the copied texts through Clear.
 */
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Quests;

/// <summary>
/// A card for the end of an important quest. Its lines appear one after the other. A click shows all lines at once, and another click
/// closes the card.
/// </summary>
public sealed class TaskCompleteEffPanel : PanelLogic
{
    private const string TaskCompleteEffPanelDelayClose = nameof(TaskCompleteEffPanelDelayClose);
    private const string Pictures = ResourceDefine.UITexPath + "Task/";
    /// <summary>
    /// Counted from Show, so seven lines fit: the last one starts at 6.5 seconds and is fully
    /// visible at 7.5.
    /// </summary>
    private const double ShowSeconds = 8;
    private const double FirstLineDelaySeconds = 0.5;
    private const double FadeSeconds = 1;

    private readonly List<Text> _texts = [];
    private Node? _effect;
    private string _card = "";

    /// <param name="card">An effect or a picture. Its name, and its name with "_Desc", are the keys of the texts.</param>
    [OpenWith]
    public void Show(string card)
    {
        Clear();
        _card = card;
        ShowPicture(card);
        Need<Text>("Name").Content = TextManager.GetNameString(card) ?? "";
        AddLines(card + "_Desc");
        TimerManager.AddDelayTimer(TaskCompleteEffPanelDelayClose, ShowSeconds, _ => HideSelf());
    }

    protected override void OnInit() => BindButton(Need<Button>("AllPanel"), ShowAllOrClose, ButtonAniType.none);

    protected override void OnClose(bool forceClose)
    {
        TimerManager.Destroy(TaskCompleteEffPanelDelayClose);
        Clear();
    }

    private void Clear()
    {
        EffectControl.DestroyEffect(_effect);
        _effect = null;
        _texts.ForEach(static text => text.Node.Destroy());
        _texts.Clear();
    }

    private void ShowPicture(string card)
    {
        BindImage(Need<Image>("ItemTitleImage"), Pictures + "sh_100");
        bool isEffect = EffectControl.GetEffectInfo(card) != null;
        Need("Sprite").Active = !isEffect;
        if (!isEffect)
            BindImage(Need<Image>("Sprite"), Pictures + card);
        else
            EffectControl.LoadEffectAsset(card, loaded => AttachEffect(card, loaded[0] as Node), ignore: true);
    }

    private void AttachEffect(string card, Node? loaded)
    {
        // Loading ends at some later time, when the window may be closed or Show may have been
        // called with another card. Such an effect is destroyed here, because Clear only knows the
        // one in _effect.
        if (Node == null || !IsShow() || card != _card)
        {
            EffectControl.DestroyEffect(loaded);
            return;
        }

        _effect = loaded;
        if (loaded == null)
            return;
        loaded.AttachTo(Need("Eff"));
        loaded.SetLayerRecursively(Scene.GameLayer.Layer_UIEffect);
    }

    private void AddLines(string key)
    {
        string description = TextManager.GetString(key) ?? key;
        // A key without a text gives the key itself, and the card then stays without lines.
        if (description == key)
            return;
        foreach (string line in description.Split('#'))
        {
            var node = Need("ItemDesc").Copy(Need("DescRoot"));
            node.Active = true;
            var text = node.GetComponent<Text>()!;
            text.Content = line;
            // _texts.Count is read before this text is added, so the lines start after 0.5, 1.5
            // and 2.5 seconds, each when the one before has faded in.
            text.TweenAlpha(1, FadeSeconds).WithDelay(FirstLineDelaySeconds + _texts.Count);
            _texts.Add(text);
        }
    }

    private void ShowAllOrClose()
    {
        if (!_texts.Exists(Tween.IsRunningOn))
        {
            HideSelf();
            return;
        }

        foreach (var text in _texts)
        {
            // Stopped first, since a running tween would go on writing the alpha that is set next.
            Tween.Stop(text);
            text.Color = text.Color with { A = 1 };
        }
    }
}
