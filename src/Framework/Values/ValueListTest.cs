/*
 * Supplies the steps that ListTest needs to measure a ValueList: Create fills a pooled list with
 * nine entries, Read and Write go through them by index, and Release returns them all to the
 * pools. The three index-based methods must agree on the order of types.
 */
namespace Orrin.Framework.Values;

/// <summary>Measures the lists for messages and table rows.</summary>
public sealed class ValueListTest : ListTest<ValueList>
{
    /// <summary>
    /// The pools are installed for the calling thread, so the instance has to be made on the thread
    /// that uses the lists.
    /// </summary>
    public ValueListTest() => ValueHelper.InitilizePools();

    protected override ValueList Create()
    {
        // The order of the calls below fixes the indices 0 to 8. Moving one without changing Read
        // and Write makes those throw for a mismatched type.
        ValueList list = ValueList.Get();
        ValueListHelper.AddBool(list, true);
        ValueListHelper.AddInt32(list, 10);
        ValueListHelper.AddInt64(list, 20);
        ValueListHelper.AddFloat(list, 20);
        ValueListHelper.AddDouble(list, 30);
        ValueListHelper.AddString(list, Text);
        ValueListHelper.AddWideStr(list, Text);
        ValueListHelper.AddObject(list, ObjectID.zero);
        ValueListHelper.AddUserData(list, s_bytes);
        return list;
    }

    protected override void Release(ValueList list) => list.Release();

    protected override void Read(ValueList list)
    {
        // The results are dropped, as only the access counts. All nine indices exist, so the
        // defaults passed here aren't used.
        ValueListHelper.GetBool(list, 0, true);
        ValueListHelper.GetInt32(list, 1, 10);
        ValueListHelper.GetInt64(list, 2, 20);
        ValueListHelper.GetFloat(list, 3, 20);
        ValueListHelper.GetDouble(list, 4, 30);
        ValueListHelper.GetString(list, 5, Text);
        ValueListHelper.GetWideStr(list, 6, Text);
        ValueListHelper.GetObject(list, 7, ObjectID.zero);
        ValueListHelper.GetUserData(list, 8, s_bytes);
    }

    protected override void Write(ValueList list)
    {
        ValueListHelper.SetBool(list, 0, true);
        ValueListHelper.SetInt32(list, 1, 10);
        ValueListHelper.SetInt64(list, 2, 20);
        ValueListHelper.SetFloat(list, 3, 20);
        ValueListHelper.SetDouble(list, 4, 30);
        ValueListHelper.SetString(list, 5, Text);
        ValueListHelper.SetWideStr(list, 6, Text);
        ValueListHelper.SetObject(list, 7, ObjectID.zero);
        // The entry holds its own copy rather than s_bytes itself, so the shortcut for an
        // identical array doesn't apply.
        ValueListHelper.SetUserData(list, 8, s_bytes);
    }
}
