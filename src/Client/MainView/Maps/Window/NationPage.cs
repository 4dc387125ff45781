/*
 * Builds the world page from the region table: on opening, each region with scene data gets a
 * pooled button at its position, and closing returns the buttons and destroys the pool. The pool
 * has to exist before OnOpen, so OnInit creates it. The buttons stay in _regionButtons while the
 * page is open, where GuildCities finds them to add the owners of cities.
 */
using Orrin.Client.Resources;

namespace Orrin.Client.MainView.Maps;

/// <summary>The scenes of the world. A click transfers the role there, if nothing prevents that.</summary>
public sealed class NationPage : MapPart
{
    private static readonly string s_pool = PoolManagerUtils.PoolKey.Prefab_MapPanelHillBtn;

    /// <summary>The scenes' buttons, by the id of their region.</summary>
    private readonly Dictionary<string, Node> _regionButtons = [];

    /// <summary>
    /// Gives null for a region that got no button, and for each region before OnOpen has run or
    /// after OnClose has cleared the dictionary.
    /// </summary>
    [LiveResult]
    public Node? FindButton(string region) => _regionButtons.GetValueOrDefault(region);

    protected internal override void OnInit() => PoolManagerUtils.CreatePrefabPool(s_pool, Need("hillBtn"), destory: true);

    protected internal override void OnOpen()
    {
        BindImage(Need<Image>("nationMapImage/World"), ResourceDefine.MapTexPath + "Regionmap/World");
        foreach (var region in TemplateManager.GetTemplateData<RegionBoundData>()?.GetAll() ?? [])
            if (TemplateManager.GetTemplateData<SceneClientData>()?.Find(region.SceneID) is { } scene
                && PoolManagerUtils.PopPrefab(s_pool).OrNull() is { } button)
                Show(button, region, scene);
    }

    protected internal override void OnClose()
    {
        // The buttons go back before their pool is destroyed, and the dictionary is emptied so
        // that FindButton can't return one of them afterwards.
        foreach (var button in _regionButtons.Values)
            PoolManagerUtils.PushPrefab(s_pool, button);
        _regionButtons.Clear();
        PoolManagerUtils.DestoryPools(s_pool);
    }

    private void Show(Node button, RegionBound region, SceneClient scene)
    {
        // With a LowLevel of 30, level 29 is locked and level 30 is not; without a role nothing is
        // locked. The click handler keeps this result, so a level gained while the map is open
        // counts only after the page is built again.
        bool isLocked = Role?.mLevel < scene.LowLevel;
        (button.Name, button.Active) = ($"Region{region.ID}", true);
        button.AttachTo(Need("BtnBg"));
        button.Area!.AnchoredPosition = new(region.posX, region.posY);
        button.GetComponent<UISprite>()!.spriteName = region.spriteNormal;
        button.Find("Icon")!.GetComponent<UISprite>()!.spriteName = region.SpritePress;
        button.Find("Name")!.GetComponent<Text>()!.Content = TextManager.GetString(region.Name)!;
        button.FindBelow("lockSp")!.Active = isLocked;
        button.FindBelow("lockLv")!.GetComponent<Text>()!.Content = UtilTools.FormatWith(
            TextManager.GetUIString("MapPanel_LimitLv"), scene.LowLevel, scene.HighLevel);
        // Both city icons start hidden and appear only when GuildCities.RefreshCityList handles a
        // city of this region.
        button.Find("IconBG")!.Active = button.Find("IconBG_Occupy")!.Active = false;
        _regionButtons[region.ID] = button;
        BindButton(button.GetComponent<Button>(), () =>
        {
            if (isLocked)
                SystemText.ShowNoneSystemText(
                    UtilTools.FormatWith(TextManager.GetUIString("MapPanel_Transfer")!, scene.LowLevel), isSystem: true);
            else
                MapPanel.Transfer(region.SceneID);
        });
    }
}
