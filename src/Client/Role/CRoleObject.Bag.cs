using Orrin.Framework.Tools;

namespace Orrin.Client.Role;

public partial class CRoleObject
{
    private const string ClearBtnUnClick = "ClearBtnUnClick";

    /// <summary>Hears what changed in a bag: a value of <c>UpdataType</c>, the slot, and a name that some changes have.</summary>
    public delegate void PackDataUpdataCallBack(int updataType, string obj_index, string name);

    /// <inheritdoc cref="PackDataUpdataCallBack"/>
    public delegate void TempPackDataUpdataCallBack(int updataType, string obj_index, string name);

    /// <summary>Better equipment and the like may offer itself.</summary>
    public bool mbShowaFastUse;

    /// <summary>The seconds until the bag can be arranged again.</summary>
    public int clearBagCD;

    public void AddPackDataUpdataCallBack(PackDataUpdataCallBack callBack) => Unbuilt.Here();

    public void RemovePackDataUpdataCallBack(PackDataUpdataCallBack callBack) => Unbuilt.Here();

    public void AddTempPackDataUpdataCallBack(TempPackDataUpdataCallBack callBack) => Unbuilt.Here();

    public void RemovetempPackDataUpdataCallBack(TempPackDataUpdataCallBack callBack) => Unbuilt.Here();

    public int GetItemCountByItemId(string itemId) => Unbuilt.Here(0);

    /// <summary>The slot of the first such item, or -1.</summary>
    public int GetIndexByItemId(string itemid) => Unbuilt.Here(-1);

    /// <summary>The unique id of one such item, a bound one if there is any; null if there is none.</summary>
    public string? GetFirstUIDByItemId(string itemid) => Unbuilt.Here<string?>(null);

    /// <summary>Whether the role's level opens a place for gems.</summary>
    public bool IsGemUnlock(int equipIndex, int gemIndex) => Unbuilt.Here(true);

    /// <summary>Keeps the button that arranges the bag shut for a while.</summary>
    /// <param name="handler">Hears the seconds that are left.</param>
    /// <param name="clearCD">How long; 0 goes on with what is left.</param>
    public void StartClearBagTimer(TimerManagerCountHandler handler, int clearCD)
    {
        TimerManager.Destroy(ClearBtnUnClick);
        int duration = clearCD != 0 ? clearCD : clearBagCD;
        if (duration == 0)
            return;
        TimerManager.AddTimerCount(ClearBtnUnClick, duration, (count, args) =>
        {
            clearBagCD = count;
            handler(count, args);
        });
    }

    private void InitPackage() => Unbuilt.Here();

    private void InitTempPackage() => Unbuilt.Here();

    private void ReleasePackage() => Unbuilt.Here();
}
