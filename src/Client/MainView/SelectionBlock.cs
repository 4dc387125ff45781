/*
 * Keeps the characters from the last click and shows them as one portrait or as a list of names.
 * ShowSelectUI stores them, and a click on the portrait or on a name goes through ShowButtonList,
 * which closes the selection and opens a menu built by ActionsFor. The index of a button is the
 * index in _selected, so entries keep their places even when some are null. HideSelectUI resets
 * _selected and _markedTarget together, and each way out of a selection runs through it.
 */
using Orrin.Client.Features.Rivals;
using Orrin.Client.Features.Social;
using Orrin.Client.Presentation;
using Orrin.Client.Role;

namespace Orrin.Client.MainView;

/// <summary>
/// The characters whom the player may have clicked: a portrait for one, or a list of names. A click there opens the possible actions.
/// </summary>
public sealed class SelectionBlock : MainBlock
{
    private const string SameNationEffect = "EModel_RoleChoice02";
    private const string OtherNationEffect = "EModel_RoleChoice01";

    /// <summary>The layout has one node more than entries.</summary>
    private int EntryCount => Need("SelectPlayers").ChildCount - 1;

    private CGameObject?[] _selected = [];
    private CGameObject? _markedTarget;

    protected internal override void OnInit()
    {
        BindButton(Need<Button>("selectBg"), () => ShowButtonList(0));
        for (int i = 0; i < EntryCount; i++)
        {
            // Each click handler needs its own copy: a for loop has one variable i, so handlers
            // that captured it would all see its final value, EntryCount.
            int index = i;
            BindButton(Need<Button>($"SelectPlayers/{i + 1}"), () => ShowButtonList(index));
        }
    }

    protected internal override void OnReady(CRoleObject role) => HideSelectUI();

    protected internal override void OnLeave() => HideSelectUI();

    /// <summary>Ends the selection when the role walks on, or when one of the selected has disappeared.</summary>
    protected override void OnFrame()
    {
        if (_selected.Length > 0 && (Role?.mDynamicUnit is { moving: true }
            || Array.Exists(_selected, static target => target != null && !ObjectManager.mObjects.ContainsKey(target.mstrIdent))))
            HideSelectUI();
    }

    /// <summary>Shows the characters whom the player may have clicked. Entries may be null.</summary>
    public void ShowSelectUI(CGameObject?[] objs)
    {
        if (objs.Length == 0)
            return;
        // Comes before the assignment because it empties _selected; it also takes the mark off the
        // previous target.
        HideSelectUI();
        _selected = [.. objs];
        // The second entry decides: [a, b] gives the list, [a, null] the portrait of a, and [null,
        // b] a list whose first row is hidden.
        if (objs.Length > 1 && objs[1] != null)
            ShowNames();
        else if (objs[0] is { } target)
            ShowHead(target);
    }

    public void HideSelectUI()
    {
        _selected = [];
        Need("SelectPlayer").Active = Need("SelectPlayers").Active = false;
        if (_markedTarget != null)
            foreach (string mark in (string[])[SameNationEffect, OtherNationEffect])
                EffectControl.RemoveEffectGo(_markedTarget, mark, destroy: true);
        _markedTarget = null;
    }

    private void ShowNames()
    {
        // Runs over the rows and not over the selection, so rows left from a longer list are
        // hidden; with two names, the rows from 3 on are switched off.
        for (int i = 0; i < EntryCount; i++)
        {
            var target = i < _selected.Length ? _selected[i] : null;
            Need($"SelectPlayers/{i + 1}").Active = target != null;
            Need<Text>($"SelectPlayers/{i + 1}/name").Content = Text.Escape(target?.Name ?? "");
        }

        Need("SelectPlayers").Active = true;
    }

    private void ShowHead(CGameObject target)
    {
        if (TemplateManager.GetTemplateData<RoleInfoData>()?.GetTemplate(target.mstrModel) is not { } row)
            return;
        Need<UISprite>("selectHead").spriteName = row.Icon;
        Need<Text>("SelectPlayer/name").Content = Text.Escape(target.Name);
        Need("SelectPlayer").Active = true;
        // Set before the effect is requested, because the callback compares its target with this
        // field.
        _markedTarget = target;
        EffectControl.PlayEffect(target.Nation == Role?.Nation ? SameNationEffect : OtherNationEffect, target, -1, 1, 0, effect =>
        {
            // While the effect was loading, the selection may have changed.
            if (_markedTarget != target)
                EffectControl.DestroyEffect(effect);
        });
    }

    private void ShowButtonList(int index)
    {
        if (UIManager.HasPanel<SystemBtnList>() || index >= _selected.Length || _selected[index] is not { } target)
            return;
        var row = TemplateManager.GetTemplateData<RoleInfoData>()?.GetTemplate(target.mstrModel);
        var card = new Information(target.Name, target.mLevel, target.mstrGuildName, row?.Sex ?? 0, row?.Job ?? 0);
        HideSelectUI();
        UIManager.CreatePanel<SystemBtnList>(menu => menu.Show(ActionsFor(target), card));
    }

    private static List<SystemBtnItem> ActionsFor(CGameObject target)
    {
        if (Role is not { } role || target.Name.Length == 0)
            return [];
        List<SystemBtnItem> actions = [.. PlayerMenu.ForPlayer(target.Name)];
        // Both sides must reach the level: if it were 20, a role of level 25 would get no duel
        // entry for a target of level 19.
        int duelLevel = GameConfigManager.GetIntVal("PVPOpenLevel");
        if (role.mLevel >= duelLevel && target.mLevel >= duelLevel)
            actions.Add(new(TextManager.GetUIString("GuildInfoPanel_PVP"), () => Duels.RequestPVP(target)));
        return actions;
    }
}
