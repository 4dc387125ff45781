using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Scene;

namespace Orrin.Client.Units;

/// <summary>An NPC that the client places from the scene's table. It may offer a button to players nearby.</summary>
public sealed class PlacedNpc : GameObjectUnit
{
    private const string Glow = "EModel_TaskItem";
    private const float GlowScale = 4;

    private readonly NpcClientTpl? _npc;
    private Node? _glow;
    private bool _isGlowLoading;

    public PlacedNpc(int createID, TplSceneFuncNpc row) : base(createID)
    {
        specStaticUnitData = row;
        rotation = Angles.FromEuler(new(0, row.ay / Angles.DegreesToRadians, 0));
        _npc = TemplateManager.GetTemplateData<NpcFuncClientData>()?.GetTemplate(row.id);
        prePath = _npc?.Resource ?? "";
    }

    public TplSceneFuncNpc specStaticUnitData { get; }

    /// <summary>Registers its button for all nations, unless it is registered already.</summary>
    public void CheckAddToPosManager()
    {
        RegisterButton(nation: 0);
        // The player's role is new, and may belong to another nation. If the connection was lost, the glow has ended, too.
        UpdateEffectState(visible);
    }

    public override void Destroy()
    {
        EffectControl.DestroyEffect(_glow);
        _glow = null;
        base.Destroy();
    }

    public override void DestroyStaticIns()
    {
        if (ins != null)
            CheckPosManager.RemoveNpc(specStaticUnitData.id, "");
        base.DestroyStaticIns();
    }

    protected override void PlaceModel(Node model)
    {
        base.PlaceModel(model);
        model.Name = specStaticUnitData.id;
        model.SetLayerRecursively((ObjectManager.mRole?.groupID ?? -1) == -1 ? GameLayer.Layer_Monster : GameLayer.Layer_Invisible);
        RegisterButton(_npc?.Nation ?? 0);
    }

    protected override void Appear(Node model)
    {
        model.Active = true;
        UpdateEffectState(enable: true);
    }

    protected override void Vanish(Node model)
    {
        model.Active = false;
        UpdateEffectState(enable: false);
    }

    /// <summary>Shows or hides the glow of something that the player's nation may gather.</summary>
    private void UpdateEffectState(bool enable)
    {
        if (_glow != null)
            _glow.Active = enable && CheckShowEff();
        else if (enable && !_isGlowLoading && CheckShowEff())
            LoadGlow();
    }

    private bool CheckShowEff() =>
        _npc is { Script: "BattleMaterialNpc" } npc && (npc.Nation == 0 || npc.Nation == ObjectManager.mRole?.Nation);

    private void LoadGlow()
    {
        _isGlowLoading = true;
        EffectControl.PlayEffect(Glow, GameScene.root.Node, glow =>
        {
            _isGlowLoading = false;
            if (destroyed)
            {
                EffectControl.DestroyEffect(glow);
                return;
            }
            _glow = glow;
            glow.Position = position;
            glow.LocalScale *= GlowScale;
            glow.Active = visible;
        });
    }

    private void RegisterButton(int nation)
    {
        if (_npc is { } npc && TaskAcceptData.ButtonOf(npc) is { Length: > 0 } button)
            CheckPosManager.CheckNpcIsAdd(npc.ID, position, button, $"{GameSceneManager.sceneID}", _isAltarNPC: false, "",
                npc.CallBtnDis, bCheckY: false, nation);
    }
}
