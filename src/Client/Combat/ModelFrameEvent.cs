using Orrin.Engine.Animation;

namespace Orrin.Client.Combat;

/// <summary>Hears the events of a model's animations and plays what a skill shows at them.</summary>
public partial class ModelFrameEvent : Component
{
    /// <summary>The player may move while he strikes.</summary>
    public bool bAttackMove;

    /// <summary>Lets all events pass.</summary>
    public bool bIgnoreEvent;

    /// <summary>Says who acts with this model.</summary>
    public void SetPlayObj(CGameObject? cObj) => Unbuilt.Here();

    public void SetIdent(string ident) => Unbuilt.Here();

    /// <summary>Says who acts, without a place at which the effects aim.</summary>
    public void SetEffect(CGameObject? mcObj) => Unbuilt.Here();

    /// <summary>A blow reaches its target. The event names what is shown, and its step.</summary>
    public void OnSkillHit(ClipEvent news) => Unbuilt.Here();

    public void BreakCurrentSkill() => Unbuilt.Here();

    /// <summary>Lets go of everybody, and ends what still flies.</summary>
    public void DestroyRefObj() => Unbuilt.Here();
}
