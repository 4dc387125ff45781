namespace Orrin.Framework.Values;

/// <inheritdoc/>
public sealed class ValueListTest : ListTest<ValueList>
{
    public ValueListTest() => ValueHelper.InitilizePools();

    protected override ValueList Create()
    {
        ValueList list = ValueList.Get();
        list.AddBool(true);
        list.AddInt32(10);
        list.AddInt64(20);
        list.AddFloat(20);
        list.AddDouble(30);
        list.AddString(Text);
        list.AddWideStr(Text);
        list.AddObject(ObjectID.zero);
        list.AddUserData(s_bytes);
        return list;
    }

    protected override void Release(ValueList list) => list.Release();

    protected override void Read(ValueList list)
    {
        list.GetBool(0, true);
        list.GetInt32(1, 10);
        list.GetInt64(2, 20);
        list.GetFloat(3, 20);
        list.GetDouble(4, 30);
        list.GetString(5, Text);
        list.GetWideStr(6, Text);
        list.GetObject(7, ObjectID.zero);
        list.GetUserData(8, s_bytes);
    }

    protected override void Write(ValueList list)
    {
        list.SetBool(0, true);
        list.SetInt(1, 10);
        list.SetInt64(2, 20);
        list.SetFloat(3, 20);
        list.SetDouble(4, 30);
        list.SetString(5, Text);
        list.SetWideStr(6, Text);
        list.SetObject(7, ObjectID.zero);
        list.SetUserData(8, s_bytes);
    }
}
