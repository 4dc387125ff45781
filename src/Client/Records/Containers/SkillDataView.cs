using System.Linq;
using Orrin.Client.MainView;
using Orrin.Client.Objects;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Objects;
using Orrin.Framework.Tools;

namespace Orrin.Client.Records;

/// <summary>The skills that the player has learned and can cast.</summary>
public sealed class SkillDataView() : DataViewListener(DataViewRecordNameDefine.SKILLVIEWID)
{
    /// <summary>Skills up to this one have a button of their own.</summary>
    private const int LastButton = 4;

    private readonly UserDelegate skillUnLockCallBack = new();
    private readonly UserDelegate skillAddCallBack = new();
    private readonly UserDelegate skillModifyCallBack = new();
    private readonly UserDelegate skillRemoveCallBack = new();

    /// <summary>The skills by their ids.</summary>
    public readonly OrderedDictionary<string, SkillDataViewObjectItem> skillInfoDic = [];

    /// <summary>Adds a listener that hears of a new skill.</summary>
    public void RegistSkillUnLockCallBack(UserDelegate.OnCallBack callBack) => skillUnLockCallBack.AppendCalls(callBack);

    public void UnRegistSkillUnLockCallBack(UserDelegate.OnCallBack callBack) => skillUnLockCallBack.RemoveCalls(callBack);

    /// <summary>Adds a listener that hears of a new skill that has a button.</summary>
    public void RegistSkillAddCallBack(UserDelegate.OnCallBack callBack) => skillAddCallBack.AppendCalls(callBack);

    public void UnRegistSkillAddCallBack(UserDelegate.OnCallBack callBack) => skillAddCallBack.RemoveCalls(callBack);

    /// <summary>Adds a listener that hears of the id of a skill that is new or has changed.</summary>
    public void RegistSkillModifyCallBack(UserDelegate.OnCallBack callBack) => skillModifyCallBack.AppendCalls(callBack);

    public void UnRegistSkillModifyCallBack(UserDelegate.OnCallBack callBack) => skillModifyCallBack.RemoveCalls(callBack);

    /// <summary>Adds a listener that hears of a skill that goes, and can still be looked up.</summary>
    public void RegistSkillRemoveCallBack(UserDelegate.OnCallBack callBack) => skillRemoveCallBack.AppendCalls(callBack);

    public void UnRegistSkillRemoveCallBack(UserDelegate.OnCallBack callBack) => skillRemoveCallBack.RemoveCalls(callBack);

    public SkillDataViewObjectItem? GetSkillById(string id) => skillInfoDic.GetValueOrDefault(id);

    /// <summary>The skill of a button.</summary>
    public SkillDataViewObjectItem? GetSkillByIndex(int index) => skillInfoDic.Values.FirstOrDefault(skill => skill.skillTpl?.index == index);

    /// <summary>The levels that the player has gained with all skills. The first skill begins with one.</summary>
    public int GetSkillLevel() => skillInfoDic.Values.Sum(skill => skill.level) - 1;

    /// <summary>A beginner's role may have changed with the scene: learns its skills anew.</summary>
    public void OnChangedScene()
    {
        if (ObjectManager.mRole is not { mLevel: <= 1 })
            return;
        foreach (SkillDataViewObjectItem skill in skillInfoDic.Values)
            skillRemoveCallBack.ExecuteCalls(skill);
        skillInfoDic.Clear();
        foreach (IGameObject obj in View?.GetObjectList() ?? [])
            Learn(obj);
    }

    public override void on_create_view(IGameView view)
    {
        skillInfoDic.Clear();
        UIManager.GetPanelScript<PlayerMainPanel>()?.InitKeyCode();
    }

    public override void on_delete_view() => skillInfoDic.Clear();

    public override void on_view_addObject(IGameObject obj, int index) => Learn(obj);

    public override void on_view_removeObject(IGameObject obj, int index)
    {
        if (GetSkillById(obj.Text("Config")) is not { } skill)
            return;
        skillRemoveCallBack.ExecuteCalls(skill);
        skillInfoDic.Remove(skill.skillID);
    }

    protected override void on_view_object_prop_changed(IGameObject obj, int index, string strName)
    {
        if (GetSkillById(obj.Text("Config")) is not { } skill)
            return;
        skill.level = obj.Int("Level");
        if (obj.FindProp("StorageNum"))
            skill.storageNum = obj.Int("StorageNum");
        skillModifyCallBack.ExecuteCalls(skill.skillID);
    }

    private void Learn(IGameObject obj)
    {
        string id = obj.Text("Config");
        if (GetSkillById(id) is { } known)
            known.level = obj.Int("Level");
        else if (ObjectManager.mRole is { } role && role.IsMainRoleSkill(id))
            Unlock(new SkillDataViewObjectItem { ident = obj.GetIdent(), skillID = id, level = obj.Int("Level"), skillTpl = role.GetSkillInfo(id) });
        skillModifyCallBack.ExecuteCalls(id);
    }

    private void Unlock(SkillDataViewObjectItem skill)
    {
        skillInfoDic.Add(skill.skillID, skill);
        skillUnLockCallBack.ExecuteCalls(skill);
        if (skill.skillTpl?.index <= LastButton)
            skillAddCallBack.ExecuteCalls(skill);
    }
}

/// <summary>A skill that the player can cast.</summary>
public sealed class SkillDataViewObjectItem
{
    /// <summary>Its place in the container.</summary>
    public string ident = "";

    public string skillID = "";
    public int level;

    /// <summary>How often it can be cast before it has to rest.</summary>
    public int storageNum = 3;

    /// <summary>What the player's job knows of it; null for a skill of all jobs.</summary>
    public Skill? skillTpl;

    /// <summary>Whether a level would be news.</summary>
    public bool Upgrade(int lv) => level != 0 && level < lv;
}
