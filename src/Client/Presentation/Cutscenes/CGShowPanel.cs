/*
 * Fills one of three layouts with texts looked up by keys built from the given ids, and hides the
 * other two. Show can be called directly or through OnOpen, which takes the kind as a number and
 * the ids as text. The place card fades in and out by itself, while the other two stay until
 * something else hides them.
 */
using Orrin.Engine.Tweens;

namespace Orrin.Client.Presentation;

/// <summary>A title card in a cutscene or at the entrance of a scene. It names a place, an enemy, or up to three people.</summary>
public sealed class CGShowPanel : PanelLogic
{
    /// <summary>
    /// The layout needs a node for each index below this, Npc/Name0 to Npc/Name2.
    /// </summary>
    private const int MaxPeople = 3;
    private const double FadeInSeconds = 1.2;
    private const double ReadingSeconds = 2.4;
    private const double FadeOutSeconds = 1;

    /// <summary>How long the card of a place shows.</summary>
    internal const double SceneSeconds = FadeInSeconds + ReadingSeconds + FadeOutSeconds;

    /// <summary>
    /// The numbers matter, since OnOpen receives the kind as an int and casts it.
    /// </summary>
    public enum CGPanelEnum
    {
        Boss = 0,
        Scene = 1,
        NPC = 2,
    }

    /// <param name="param">The id of the place or the enemy, or the ids of the people, separated by commas.</param>
    public void Show(CGPanelEnum type, string param)
    {
        Need("Boss").Active = type == CGPanelEnum.Boss;
        Need("Scene").Active = type == CGPanelEnum.Scene;
        Need("Npc").Active = type == CGPanelEnum.NPC;
        switch (type)
        {
            case CGPanelEnum.Boss:
                ShowBoss(param);
                break;
            case CGPanelEnum.Scene:
                ShowScene(param);
                break;
            case CGPanelEnum.NPC:
                ShowPeople(param.Split(','));
                break;
        }
    }

    protected override void OnOpen(params object?[] args)
    {
        // Other arguments leave the card as it was.
        if (args is [int type, string param])
            Show((CGPanelEnum)type, param);
    }

    private void ShowBoss(string npc)
    {
        Need<Text>("Boss/Title").Content = TextManager.GetNameString("ShowTitle" + npc);
        Need<Text>("Boss/Name").Content = TextManager.GetNameString("ShowName" + npc);
        Need<Text>("Boss/Skill").Content = TextManager.GetNameString("ShowSkill" + npc);
        Need<Text>("Boss/History").Content = TextManager.GetNameString("ShowHistory" + npc);
        // Looks in NpcClientData first and in NpcFuncClientData only if the id isn't there.
        // Without a value in the row found, or without a row, the power line is hidden.
        string power = (TemplateManager.GetTemplateData<NpcClientData>()?.Find(npc) ?? TemplateManager.GetTemplateData<NpcFuncClientData>()
            ?.Find(npc))?.FightPower ?? "";
        Need("Boss/Fight").Active = power.Length > 0;
        Need<Text>("Boss/Fight").Content = TextManager.GetUIString("PlayerMainPanel_FightValue") + power;
    }

    /// <summary>The card disappears by itself.</summary>
    private void ShowScene(string place)
    {
        // Place 12 uses the keys ShowScene_12 for the name and ShowScene_12_1 for the words.
        Need<Text>("Scene/Name").Content = TextManager.GetUIString("ShowScene_" + place);
        Need<Text>("Scene/Words").Content = TextManager.GetUIString($"ShowScene_{place}_1");
        var card = Need<OpacityGroup>("Scene");
        // Stops a card still running, so that its fade-out can't hide the new one.
        Tween.Stop(card);
        card.Opacity = 0;
        // The steps run one after another, 1.2 + 2.4 + 1 = 4.6 seconds, which is SceneSeconds.
        // Change both together.
        new Sequence(card).Then(card.TweenOpacity(1, FadeInSeconds)).Wait(ReadingSeconds).Then(card.TweenOpacity(0, FadeOutSeconds));
    }

    private void ShowPeople(string[] people)
    {
        // Goes through all the slots, so names from an earlier card disappear. With two ids the
        // third slot is hidden and emptied, and a fourth id is ignored. Ids aren't trimmed, so a
        // space after a comma becomes part of the key.
        for (int i = 0; i < MaxPeople; i++)
        {
            Need($"Npc/Name{i}").Active = i < people.Length;
            Need<Text>($"Npc/Name{i}").Content = i < people.Length ? TextManager.GetNameString(people[i]) : "";
        }
    }
}
