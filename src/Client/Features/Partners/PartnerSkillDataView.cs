using Orrin.Client.Records;
using Orrin.Framework.Objects;

namespace Orrin.Client.Features.Partners;

/// <summary>The skills of the player's partners.</summary>
public sealed class PartnerSkillDataView() : DataViewListener(DataViewRecordNameDefine.VIEWPORT_PARTNER_SKILL)
{
    /// <summary>The level of each skill by its id.</summary>
    public readonly Dictionary<string, int> partnerSkills = [];

    /// <summary>Raised for each skill that the server sends, also if it is known.</summary>
    public Listeners<(string Id, int Level)> onSkillInfoChangedFunc { get; } = new();

    /// <summary>-1 for an unknown skill.</summary>
    public int GetPartnerSkillLevel(string skillID) => partnerSkills.GetValueOrDefault(skillID, -1);

    public override void on_create_view(IGameView view) => partnerSkills.Clear();

    public override void on_delete_view() => partnerSkills.Clear();

    public override void on_view_addObject(IGameObject obj, int index) => ReadSkill(obj);

    protected override void on_view_object_prop_changed(IGameObject obj, int index, string strName)
    {
        if (strName is "Config" or "Level")
            ReadSkill(obj);
    }

    private void ReadSkill(IGameObject obj)
    {
        (string id, int level) = (obj.Text("Config"), obj.Int("Level"));
        partnerSkills[id] = level;
        onSkillInfoChangedFunc.Raise((id, level));
    }
}
