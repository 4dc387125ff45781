using Orrin.Client.Features;
using Orrin.Client.Records;
using Orrin.Framework.Objects;

namespace Orrin.Client.Combat;

/// <summary>The skills and gestures that the player has learned.</summary>
public sealed class SkillDataView() : DataViewListener(DataViewRecordNameDefine.SKILLVIEWID)
{
    /// <summary>The last of the four skills that fill the buttons 1 to 4.</summary>
    private const int LastButtonIndex = 4;

    /// <summary>Raised when the server starts to list the skills.</summary>
    public readonly Listeners<SkillDataView> listStarting = new();

    /// <summary>Raised when a skill is added.</summary>
    public readonly Listeners<SkillDataViewObjectItem> skillUnLockCallBack = new();

    /// <summary>Raised when one of the skills for the buttons 1 to 4 is added.</summary>
    public readonly Listeners<SkillDataViewObjectItem> skillAddCallBack = new();

    /// <summary>Raised with the id of a skill that the server has sent or changed.</summary>
    public readonly Listeners<string> skillModifyCallBack = new();

    /// <summary>Raised with a skill that is about to be removed.</summary>
    public readonly Listeners<SkillDataViewObjectItem> skillRemoveCallBack = new();

    /// <summary>The skills by their ids.</summary>
    public readonly OrderedDictionary<string, SkillDataViewObjectItem> skillInfoDic = [];

    public SkillDataViewObjectItem? GetSkillById(string id) => skillInfoDic.GetValueOrDefault(id);

    /// <summary>A learned skill by its number among the career's skills.</summary>
    public SkillDataViewObjectItem? GetSkillByIndex(int index) =>
        skillInfoDic.Values.FirstOrDefault(skill => skill.skillTpl?.index == index);

    /// <summary>Not used.</summary>
    public int GetSkillLevel() => skillInfoDic.Values.Sum(skill => skill.level) - 1;

    /// <summary>Reads the skills again after the first battle, in which the role has all of them.</summary>
    public void OnChangedScene()
    {
        if (ObjectManager.mRole is not { mLevel: <= 1 })
            return;
        foreach (SkillDataViewObjectItem skill in skillInfoDic.Values)
            skillRemoveCallBack.Raise(skill);
        skillInfoDic.Clear();
        foreach (IGameObject obj in View?.GetObjectList() ?? [])
            AddOrUpdate(obj);
    }

    public override void on_create_view(IGameView view)
    {
        skillInfoDic.Clear();
        listStarting.Raise(this);
    }

    public override void on_delete_view() => skillInfoDic.Clear();

    public override void on_view_addObject(IGameObject obj, int index) => AddOrUpdate(obj);

    public override void on_view_removeObject(IGameObject obj, int index)
    {
        if (GetSkillById(obj.Text("Config")) is not { } skill)
            return;
        skillRemoveCallBack.Raise(skill);
        skillInfoDic.Remove(skill.skillID);
    }

    protected override void on_view_object_prop_changed(IGameObject obj, int index, string strName)
    {
        if (GetSkillById(obj.Text("Config")) is not { } skill)
            return;
        ReadLevel(skill, obj);
        skillModifyCallBack.Raise(skill.skillID);
    }

    private static SkillDataViewObjectItem ReadLevel(SkillDataViewObjectItem skill, IGameObject obj)
    {
        skill.level = obj.Int("Level");
        if (obj.FindProp("StorageNum"))
            skill.storageNum = obj.Int("StorageNum");
        return skill;
    }

    private void AddOrUpdate(IGameObject obj)
    {
        string id = obj.Text("Config");
        if (GetSkillById(id) is { } known)
            ReadLevel(known, obj);
        else if (ObjectManager.mRole?.Get<Skills>() is { } skills && skills.IsMainRoleSkill(id))
            Add(ReadLevel(new SkillDataViewObjectItem { ident = obj.GetIdent(), skillID = id, skillTpl = skills.GetSkillInfo(id) }, obj));
        skillModifyCallBack.Raise(id);
    }

    private void Add(SkillDataViewObjectItem skill)
    {
        skillInfoDic.Add(skill.skillID, skill);
        skillUnLockCallBack.Raise(skill);
        if (skill.skillTpl?.index <= LastButtonIndex)
            skillAddCallBack.Raise(skill);
    }
}

/// <summary>A skill or gesture that the player has learned.</summary>
public sealed class SkillDataViewObjectItem
{
    /// <summary>Its slot in the container.</summary>
    public string ident = "";

    public string skillID = "";
    public int level;

    /// <summary>For the dodge: how often it can be used now.</summary>
    public int storageNum = 3;

    /// <summary>Its row among the skills of the player's career; null if it isn't one of them.</summary>
    public Skill? skillTpl;

    /// <summary>Not used.</summary>
    public bool Upgrade(int lv) => level != 0 && level < lv;
}
