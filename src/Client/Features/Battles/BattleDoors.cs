using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Units;

namespace Orrin.Client.Features.Battles;

/// <summary>
/// The barriers that separate the sides of a battle. They block the role and its paths, and have a visible effect. They disappear with the
/// scene.
/// </summary>
public sealed class BattleDoors : RoleFeature
{
    private const string UnitPrefab = "Prefabs/Other/RoleRoot";

    /// <summary>The closed barriers, by their ids in the table "CampBattlePass".</summary>
    public Dictionary<int, DynamicUnit> DynamicList { get; } = [];

    /// <summary>The effects that show them.</summary>
    public Dictionary<int, Node> EffectList { get; } = [];

    public override void OnLeave() => OverDoor();

    /// <summary>Closes all barriers of a type: 2 for the battle for an area, 3 for the border, 4 for the melee.</summary>
    public void StartDoor(int type) => StartDoor(TemplateManager.GetTemplateData<CampBattlePassData>()?.GetDataByType(type) ?? []);

    /// <summary>Closes the given barriers, unless they are closed already.</summary>
    public void StartDoor(List<CampBattlePassTpl> rows)
    {
        foreach (var row in rows)
        {
            if (DynamicList.ContainsKey(row.ID) || GameSceneManager.scene is not { } scene)
                continue;
            var position = UtilTools.ParseVector3(row.oriEffectPos);
            var unit = scene.CreateDynamicUnit(position, UnitPrefab);
            unit.grids = MapCollisionManager.GetMapCollisionInfo(row.MapCollisionId)?.mapCollision is { } cells
                ? TemplateUtilTools.ParseInts(cells)
                : null;
            unit.noNeedShadowNPC = true;
            unit.SetCustomCollision(true);
            DynamicList.Add(row.ID, unit);
            ResourceManagerEx.LoadRes(row.EffectPath, loaded => ShowEffect(row, unit, loaded[0]), LoadedWeight.Low, TYPERES.ETE_PREFAB);
        }
    }

    /// <summary>Opens all barriers.</summary>
    public void OverDoor()
    {
        foreach (int id in DynamicList.Keys.ToArray())
            Open(id);
    }

    /// <summary>Opens the barriers of a row in the table "PlunderBattlePass".</summary>
    public void OverDoor(int index)
    {
        foreach (int id in TemplateUtilTools.Numbers(TemplateManager.GetTemplateData<PlunderBattlePassData>()?.Find(index)?.PassIDs ?? ""))
            Open(id);
    }

    /// <summary>The role has died in a battle in which the player can choose where to revive.</summary>
    internal static void OnMsgOpenDeadPromptPanel(MessageValues message)
    {
        int cost = message.Int();
        UIManager.CreatePanel<DeadPromptPanel>(window => window.ShowKilledContent(new("", 2, "", cost)));
    }

    /// <summary>The role has revived.</summary>
    internal void OnMsgCloseDeadPromptPanel()
    {
        EffectControl.PlayEffect("EModel_Revive", Role, -1, 1, 0, null);
        GameSceneManager.SetCameraImmidietely();
        UIManager.HidePanel<DeadPromptPanel>();
    }

    private void Open(int id)
    {
        if (DynamicList.Remove(id, out var unit))
        {
            unit.SetCustomCollision(false);
            GameSceneManager.scene?.RemoveDynamicUnit(unit, cache: true, immediately: false);
        }
        if (EffectList.Remove(id, out var effect))
            effect.Destroy();
    }

    /// <summary>The barrier may have been opened, or closed again, while the effect was loading.</summary>
    private void ShowEffect(CampBattlePassTpl row, DynamicUnit unit, object? loaded)
    {
        if (DynamicList.GetValueOrDefault(row.ID) != unit || EffectList.ContainsKey(row.ID)
            || CacheObjects.Instantiate(loaded) is not { } effect)
            return;
        var position = UtilTools.ParseVector3(row.oriEffectPos);
        effect.LocalScale = new Vector3(row.EffectXScale, 1, 1);
        effect.EulerAngles = new Vector3(0, row.EffectYRot, 0);
        effect.Position = position with { Y = GameSceneManager.scene?.SampleHeight(position, interpolation: true) ?? position.Y };
        effect.Active = true;
        EffectList.Add(row.ID, effect);
    }
}
