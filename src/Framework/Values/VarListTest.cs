/*
 * Supplies the list and the operations that the base class measures. Create takes a list from
 * VarList and appends nine values of different types, Read and Write address them by fixed
 * positions from 0 to 8, and Release gives the list up through Collect. These positions must
 * follow the order of the additions in Create.
 */
namespace Orrin.Framework.Values;

/// <summary>Measures the lists that convert between types.</summary>
public sealed class VarListTest : ListTest<VarList>
{
    /// <summary>
    /// The order is a contract: the bool is at 0, the int at 1, and so on to the bytes at 8. A
    /// value inserted in between shifts the later indexes in Read and Write.
    /// </summary>
    protected override VarList Create()
    {
        VarList list = VarList.GetVarList();
        VarListHelper.AddBool(list, true);
        VarListHelper.AddInt(list, 10);
        VarListHelper.AddInt64(list, 20);
        VarListHelper.AddFloat(list, 20);
        VarListHelper.AddDouble(list, 30);
        VarListHelper.AddString(list, Text);
        VarListHelper.AddWideStr(list, Text);
        VarListHelper.AddObject(list, ObjectID.zero);
        VarListHelper.AddUserData(list, s_bytes);
        return list;
    }

    protected override void Release(VarList list) => list.Collect();

    protected override void Read(VarList list)
    {
        VarListHelper.GetBool(list, 0, true);
        VarListHelper.GetInt32(list, 1, 10);
        VarListHelper.GetInt64(list, 2, 20);
        VarListHelper.GetFloat(list, 3, 20);
        VarListHelper.GetDouble(list, 4, 30);
        VarListHelper.GetString(list, 5, Text);
        VarListHelper.GetWideStr(list, 6, Text);
        VarListHelper.GetObject(list, 7, ObjectID.zero);
        VarListHelper.GetUserData(list, 8, s_bytes);
    }

    /// <summary>
    /// Sets the same values that Create added, with matching types, so writing repeatedly doesn't
    /// change what Read finds.
    /// </summary>
    protected override void Write(VarList list)
    {
        VarListHelper.SetBool(list, 0, true);
        VarListHelper.SetInt32(list, 1, 10);
        VarListHelper.SetInt64(list, 2, 20);
        VarListHelper.SetFloat(list, 3, 20);
        VarListHelper.SetDouble(list, 4, 30);
        VarListHelper.SetString(list, 5, Text);
        VarListHelper.SetWideStr(list, 6, Text);
        VarListHelper.SetObject(list, 7, ObjectID.zero);
        VarListHelper.SetUserData(list, 8, s_bytes);
    }
}
