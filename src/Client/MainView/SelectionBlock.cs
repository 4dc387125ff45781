using Orrin.Client.Features.Rivals;
using Orrin.Client.Features.Social;
using Orrin.Client.Presentation;
using Orrin.Client.Role;

namespace Orrin.Client.MainView;

/// <summary>
/// The players whom the player has clicked: a portrait for one, or a list of names. A click there opens the possible actions.
/// </summary>
public sealed class SelectionBlock : MainBlock
{
    private const string Friendly = "EModel_RoleChoice02";
    private const string Strange = "EModel_RoleChoice01";

    /// <summary>The layout has one more node than places.</summary>
    private int Places => Need("SelectPlayers").ChildCount - 1;

    private CGameObject?[] _selectedObjs = [];
    private CGameObject? _marked;

    protected internal override void OnInit()
    {
        BindButton(Need<Button>("selectBg"), () => ShowButtonList(0));
        for (int i = 0; i < Places; i++)
        {
            int place = i;
            BindButton(Need<Button>($"SelectPlayers/{i + 1}"), () => ShowButtonList(place));
        }
    }

    protected internal override void OnReady(CRoleObject role) => HideSelectUI();

    protected internal override void OnLeave() => HideSelectUI();

    /// <summary>Ends the selection when the role walks on, and removes players who are no longer visible.</summary>
    protected override void OnFrame()
    {
        if (_selectedObjs.Length > 0 && (Role?.mDynamicUnit is { moving: true }
            || Array.Exists(_selectedObjs, static one => one != null && !ObjectManager.mObjects.ContainsKey(one.mstrIdent))))
            HideSelectUI();
    }

    /// <summary>Shows the players whom the player may have clicked. Entries may be null.</summary>
    public void ShowSelectUI(CGameObject?[] objs)
    {
        if (objs.Length == 0)
            return;
        HideSelectUI();
        _selectedObjs = [.. objs];
        if (objs.Length > 1 && objs[1] != null)
            ShowNames();
        else if (objs[0] is { } one)
            ShowHead(one);
    }

    public void HideSelectUI()
    {
        _selectedObjs = [];
        Need("SelectPlayer").Active = Need("SelectPlayers").Active = false;
        if (_marked != null)
            foreach (string mark in (string[])[Friendly, Strange])
                EffectControl.RemoveEffectGo(_marked, mark, destroy: true);
        _marked = null;
    }

    private void ShowNames()
    {
        for (int i = 0; i < Places; i++)
        {
            var one = i < _selectedObjs.Length ? _selectedObjs[i] : null;
            Need($"SelectPlayers/{i + 1}").Active = one != null;
            Need<Text>($"SelectPlayers/{i + 1}/name").Content = Text.Escape(one?.Name ?? "");
        }

        Need("SelectPlayers").Active = true;
    }

    private void ShowHead(CGameObject one)
    {
        if (TemplateManager.GetTemplateData<RoleInfoData>()?.GetTemplate(one.mstrModel) is not { } row)
            return;
        Need<UISprite>("selectHead").spriteName = row.Icon;
        Need<Text>("SelectPlayer/name").Content = Text.Escape(one.Name);
        Need("SelectPlayer").Active = true;
        _marked = one;
        EffectControl.PlayEffect(one.Nation == Role?.Nation ? Friendly : Strange, one, -1, 1, 0, effect =>
        {
            // While the mark was loading, another player may have been selected.
            if (_marked != one)
                EffectControl.DestroyEffect(effect);
        });
    }

    private void ShowButtonList(int place)
    {
        if (UIManager.HasPanel<SystemBtnList>() || place >= _selectedObjs.Length || _selectedObjs[place] is not { } one)
            return;
        var row = TemplateManager.GetTemplateData<RoleInfoData>()?.GetTemplate(one.mstrModel);
        var card = new Information(one.Name, one.mLevel, one.mstrGuildName, row?.Sex ?? 0, row?.Job ?? 0);
        HideSelectUI();
        UIManager.CreatePanel<SystemBtnList>(menu => menu.Show(ActionsFor(one), card));
    }

    /// <summary>Only actions that the game supports.</summary>
    private static List<SystemBtnItem> ActionsFor(CGameObject one)
    {
        if (Role is not { } role || one.Name.Length == 0)
            return [];
        List<SystemBtnItem> actions = [.. PlayerMenu.ForPlayer(one.Name)];
        int duelLevel = GameConfigManager.GetIntVal("PVPOpenLevel");
        if (role.mLevel >= duelLevel && one.mLevel >= duelLevel)
            actions.Add(new(TextManager.GetUIString("GuildInfoPanel_PVP"), () => Duels.RequestPVP(one)));
        return actions;
    }
}
