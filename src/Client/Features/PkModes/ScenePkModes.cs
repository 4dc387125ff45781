/*
 * Lists the role's scenes in a popup, where modes are changed locally until the player confirms.
 * Init has to run first, since it creates the pool from which Open takes its rows. A click on a
 * row stores its button and its Select function in _chosen; a menu entry then calls that function,
 * which notes the mode in _selectedModes and redraws the row. Confirm compares the notes with the
 * record and sends a request through PkChoice for each scene that differs.
 */
using Orrin.Client.Features.Battles;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Resources;

namespace Orrin.Client.Features.PkModes;

/// <summary>The fight modes for single scenes. A click on a row opens the menu of modes for it.</summary>
[Layout(nameof(PKModeSelectPanel))]
public sealed class ScenePkModes : UIBase
{
    private const int ModeCount = 5;
    private static readonly string s_pool = PoolManagerUtils.PoolKey.Prefab_ScenePKItem;

    /// <summary>The selected modes, by scene.</summary>
    private readonly Dictionary<int, PkT> _selectedModes = [];
    private readonly List<Node> _rows = [];

    /// <summary>The row for which the menu is open, and the action that selects its mode.</summary>
    private (Button Row, Action<PkT> Select)? _chosen;

    /// <summary>
    /// Empty without a role, so Open then shows no rows and Confirm sends nothing.
    /// </summary>
    private static IEnumerable<ScenePkMode> Scenes =>
        ObjectManager.mRole?.Get<Camps>().scenePkModeRecordData.GetAllData().Values ?? Enumerable.Empty<ScenePkMode>();

    public void Init()
    {
        PoolManagerUtils.CreatePrefabPool(s_pool, Need("ShowMenuBtn"), destory: true);
        Need("PKSettingsPopup").Active = Need("Menu").Active = false;
        BindButton(Need<Button>("PKSettingsPopup"), Hide, ButtonAniType.none);
        BindButton(Need<Button>("Menu"), CloseMenu, ButtonAniType.none);
        BindButton(Need<Button>("scene_cancelBtn"), Hide);
        BindButton(Need<Button>("scene_confirmBtn"), Confirm);
        for (int i = 0; i < ModeCount; i++)
        {
            // The menu entries are named 0 to 4 after the numbers of their modes. The copy is
            // needed because the click handler would otherwise share i, which is 5 after the loop.
            var mode = (PkT)i;
            var entry = Need<Button>($"MenuTip/{i}");
            BindButton(entry, () =>
            {
                // Has to come before CloseMenu, which clears _chosen.
                _chosen?.Select(mode);
                CloseMenu();
            });
            entry.Node.Find("Text")!.GetComponent<Text>()!.Content = NameOf(mode);
        }
    }

    public void Open()
    {
        // Hide keeps the rows and the selections, so those of a cancelled opening are dropped
        // here.
        Recycle();
        Need("PKSettingsPopup").Active = true;
        foreach (var scene in Scenes)
            if (PoolManagerUtils.PopPrefab(s_pool).OrNull() is { } row)
                Show(row, scene);
    }

    public void Close()
    {
        // The rows have to go back to the pool before it is destroyed.
        Recycle();
        PoolManagerUtils.DestoryPools(s_pool);
    }

    private static string NameOf(PkT mode) => TextManager.GetUIString($"PlayerMainPanel_PKModel0{(int)mode}")!;

    private void Show(Node row, ScenePkMode scene)
    {
        _rows.Add(row);
        row.Active = true;
        row.AttachTo(Need("PKSettingsPopup/AllPanel/Scroll View/Viewport/Content"));
        row.Find("SceneName")!.GetComponent<Text>()!.Content = MapConfigManager.GetNationNameAndSceneNameBySceneId(scene.sceneId) ?? "";
        // Also notes the stored mode as the selection, so a row that the player doesn't touch
        // compares equal in Confirm and isn't sent.
        Select((PkT)scene.pkMode);
        var button = row.GetComponent<Button>()!;
        BindButton(button, () =>
        {
            // This Select is bound to the row and its scene, so the shared menu needn't know which
            // row it serves.
            _chosen = (button, Select);
            button.IsChosen = Need("Menu").Active = true;
        });

        void Select(PkT mode)
        {
            _selectedModes[scene.sceneId] = mode;
            row.Find("PKModeText")!.GetComponent<Text>()!.Content = NameOf(mode);
            row.Find("PkIcon")!.GetComponent<UISprite>()!.spriteName = GameConfigManager.GetStrVal($"PKMode{(int)mode}");
        }
    }

    private void Confirm()
    {
        // The record is read again, not remembered from Open: a scene stored as 0 and selected as
        // 2 is sent, and one that has left the record is skipped.
        foreach (var scene in Scenes)
            if (_selectedModes.TryGetValue(scene.sceneId, out var mode) && (int)mode != scene.pkMode)
                PkChoice.ChooseForScene(scene.sceneId, mode);
        Hide();
    }

    private void Hide()
    {
        // Otherwise a row could stay marked as chosen behind the hidden popup.
        CloseMenu();
        Need("PKSettingsPopup").Active = false;
    }

    private void CloseMenu()
    {
        if (_chosen is { } chosen)
            chosen.Row.IsChosen = false;
        _chosen = null;
        Need("Menu").Active = false;
    }

    private void Recycle()
    {
        foreach (var row in _rows)
            PoolManagerUtils.PushPrefab(s_pool, row);
        _rows.Clear();
        _selectedModes.Clear();
    }
}
