/*
 * Switches on one of three child nodes and fills its texts by ids that become text keys or table
 * lookups. Opening the panel with arguments and calling Show directly lead to the same place: Show
 * sets which node is active, then hands param to the method for that kind. Param is a single id
 * for Boss and Scene, and a comma-separated list for NPC. Only the Scene card is timed here; the
 * other two stay as they are set.
 */
using Orrin.Engine.Tweens;

namespace Orrin.Client.Presentation;

/// <summary>A card in a film, or on the way into a scene: it names a place, a dangerous enemy, or several people.</summary>
public sealed class CGShowPanel : PanelLogic
{
    /// <summary>
    /// Npc must have the children Name0 to Name2 to match.
    /// </summary>
    private const int MostPeople = 3;
    private const double Coming = 1.2;
    private const double Reading = 2.4;
    private const double Fading = 1;

    /// <summary>How long the card of a place shows.</summary>
    internal const double SceneSeconds = Coming + Reading + Fading;

    public enum CGPanelEnum
    {
        Boss = 0,
        Scene = 1,
        NPC = 2,
    }

    /// <param name="param">Whom or what it names, by the ids of the tables.</param>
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
        // The kind has to come as a plain int, since a boxed CGPanelEnum doesn't match this
        // pattern. Other arguments leave the panel untouched.
        if (args is [int type, string param])
            Show((CGPanelEnum)type, param);
    }

    private void ShowBoss(string npc)
    {
        Need<Text>("Boss/Title").Content = TextManager.GetNameString("ShowTitle" + npc);
        Need<Text>("Boss/Name").Content = TextManager.GetNameString("ShowName" + npc);
        Need<Text>("Boss/Skill").Content = TextManager.GetNameString("ShowSkill" + npc);
        Need<Text>("Boss/History").Content = TextManager.GetNameString("ShowHistory" + npc);
        // The second table is asked only if the first has no row for the id. Without a row or a
        // value the text is empty, which hides the fight line.
        string power = (TemplateManager.GetTemplateData<NpcClientData>()?.Find(npc) ?? TemplateManager.GetTemplateData<NpcFuncClientData>()
            ?.Find(npc))?.FightPower ?? "";
        Need("Boss/Fight").Active = power.Length > 0;
        Need<Text>("Boss/Fight").Content = TextManager.GetUIString("PlayerMainPanel_FightValue") + power;
    }

    /// <summary>Goes by itself.</summary>
    private void ShowScene(string place)
    {
        Need<Text>("Scene/Name").Content = TextManager.GetUIString("ShowScene_" + place);
        Need<Text>("Scene/Words").Content = TextManager.GetUIString($"ShowScene_{place}_1");
        var card = Need<OpacityGroup>("Scene");
        // Ends what an earlier showing still runs on this card, before the opacity starts from 0
        // again.
        Tween.Stop(card);
        card.Opacity = 0;
        new Sequence(card).Then(card.TweenOpacity(1, Coming)).Wait(Reading).Then(card.TweenOpacity(0, Fading));
    }

    private void ShowPeople(string[] people)
    {
        // Goes through all the slots, so names of an earlier showing vanish. "a,b" fills Name0 and
        // Name1 and hides Name2; a fourth name would be dropped.
        for (int i = 0; i < MostPeople; i++)
        {
            Need($"Npc/Name{i}").Active = i < people.Length;
            Need<Text>($"Npc/Name{i}").Content = i < people.Length ? TextManager.GetNameString(people[i]) : "";
        }
    }
}
