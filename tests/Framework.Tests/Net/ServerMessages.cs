/*
 * Holds sample bodies of server messages together with the text that the packet log should give
 * for them. Write puts down the body alone; the id byte comes from whoever builds the message, as
 * Wire.Message does. The small writers below are shared by many samples, so changing a number in
 * one of them means changing the text of the samples that use it. Samples with properties or
 * records can only be read after DescribeTables, since they carry indices instead of names. Fields
 * shown as *** are those whose content the log must not reveal.
 */
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;
using static Orrin.Framework.Net.Messages.GlobalServerMsg;

namespace Orrin.Framework.Tests.Net;

/// <summary>Sample messages of the server.</summary>
internal static class ServerMessages
{
    /// <summary>
    /// Matches the floats 1 to 4. The leading space belongs to the format: inside "( ... )" a space
    /// stands before the first field.
    /// </summary>
    private const string PositionText = " x=1 y=2 z=3 orient=4";
    /// <summary>
    /// Matches WriteDest, which writes eight floats and then Mode as an integer.
    /// </summary>
    private const string DestinationText = " x=1 y=2 z=3 orient=4 MoveSpeed=5 RotateSpeed=6 JumpSpeed=7 Gravity=8 Mode=9";

    /// <summary>
    /// Shown as 4294967298, which is 1 * 2^32 + 2.
    /// </summary>
    private static readonly ObjectID s_object = new(1, 2);

    /// <summary>How each message is written, and how the packet log shows it.</summary>
    public static readonly (GlobalServerMsg Id, Action<StoreArchive> Write, string Text)[] All =
    [
        (SERVER_SET_VERIFY, ar => WriteInts(ar, 5, 6), "Width=5 Height=6"),
        (SERVER_SET_ENCODE, ar => { WriteBytes(ar, 32); WriteInts(ar, 1, 2, 3); WriteBytes(ar, 16); WriteInts(ar, 8, 9); },
            "Info=*** DynamicKey=*** EncodeId=*** Address=*** Cond=*** Data=***"),
        (SERVER_ERROR_CODE, ar => WriteInts(ar, 21101), "ErrorCode=21101"),
        (SERVER_LOGIN_SUCCEED, WriteRoles,
            "IsFree=1 Points=2 Year=2024 Month=5 Day=6 Hour=7 Minute=8 Second=9 DynamicKey=*** RoleNum=2 Roles=["
            + "( RoleIndex=3 SysFlags=0 Name=\"Lin\" Para=\"Sex,1;Job,2\" Deleted=1 DeleteTime=2.5 Serverinfo=*** paraList=*** ), "
            + "( RoleIndex=0 SysFlags=0 Name=\"\" Para=\"\" Deleted=0 DeleteTime=0 Serverinfo=*** paraList=*** )]"),
        (SERVER_WORLD_INFO, ar => { ar.WriteInt16(-1); ar.WriteWideStrNoLen("hi"); }, "InfoType=-1 Info=\"hi\""),
        (SERVER_QUEUE, ar => WriteInts(ar, 1, 2, 3), "QueueId=1 Position=2 PriorCount=3"),
        (SERVER_TERMINATE, ar => WriteInts(ar, 4), "Result=4"),
        (SERVER_PROPERTY_TABLE, ar => { ar.WriteInt16(1); ar.WriteStringNoLen("HP"); ar.WriteInt8(3); },
            "TableMd5=*** PropList=[( strName=\"HP\" nType=3 nCount=0 )]"),
        (SERVER_RECORD_TABLE, ar => { ar.WriteInt16(1); ar.WriteStringNoLen("Bag"); ar.WriteInt16(2); ar.WriteInt8(1); ar.WriteInt8(7); },
            "TableMd5=*** RecList=[( strName=\"Bag\" nCols=2 ColTypes=[( Key=0 Value=1 ), ( Key=1 Value=7 )] )]"),
        (SERVER_ENTRY_SCENE, ar => { WriteInts(ar, 9); ar.WriteObject(s_object); WriteProperties(ar); },
            "DynamicKey=*** PlayerId=4294967298 PropCount=2 HP=100 Name=\"Lin\""),
        (SERVER_EXIT_SCENE, _ => { }, ""),
        (SERVER_ADD_OBJECT, ar => { ar.WriteObject(s_object); WritePosition(ar); WriteProperties(ar); },
            $"ObjID=4294967298 Post=({PositionText} ) Dest=({DestinationText} ) PropCount=2 HP=100 Name=\"Lin\""),
        (SERVER_REMOVE_OBJECT, ar => ar.WriteObject(s_object), "ObjID=4294967298"),
        (SERVER_SCENE_PROPERTY, WriteProperties, "HP=100 Name=\"Lin\""),
        (SERVER_OBJECT_PROPERTY, ar => { ar.WriteInt8(1); ar.WriteObject(s_object); WriteProperties(ar); },
            "IsView=1 ObjId=4294967298 HP=100 Name=\"Lin\""),
        (SERVER_RECORD_ADDROW, ar => { WriteRecord(ar, 4, 1); ar.WriteInt8(255); ar.WriteString("axe"); },
            "ObjectFlag=2 ObjId=4294967298 Index=0 RowId=4 Rows=1 Bag | 255 \"axe\""),
        (SERVER_RECORD_DELROW, ar => WriteRecord(ar, 4), "ObjectFlag=2 ObjId=4294967298 Index=0 RowId=4"),
        (SERVER_RECORD_GRID, ar => { WriteRecord(ar, 1, 5); ar.WriteInt8(1); ar.WriteString("bow"); },
            "ObjectFlag=2 ObjId=4294967298 Index=0 Count=1 Bag [5,1]=\"bow\""),
        (SERVER_RECORD_CLEAR, ar => WriteRecord(ar), "ObjectFlag=2 ObjId=4294967298 Index=0"),
        (SERVER_CREATE_VIEW, ar => { WriteShorts(ar, 40000, 30); WriteProperties(ar); },
            "ViewId=40000 Capacity=30 PropCount=2 HP=100 Name=\"Lin\""),
        (SERVER_DELETE_VIEW, ar => WriteShorts(ar, 40000), "ViewId=40000"),
        (SERVER_VIEW_PROPERTY, ar => { WriteShorts(ar, 2); WriteProperties(ar); }, "ViewId=2 PropCount=2 HP=100 Name=\"Lin\""),
        (SERVER_VIEW_ADD, ar => { WriteShorts(ar, 2, -1); WriteProperties(ar); }, "ViewId=2 ObjId=-1 PropCount=2 HP=100 Name=\"Lin\""),
        (SERVER_VIEW_REMOVE, ar => WriteShorts(ar, 2, 3), "ViewId=2 ObjId=3"),
        (SERVER_SPEECH, ar => { ar.WriteObject(s_object); ar.WriteWideStrNoLen("ah"); }, "Speecher=4294967298 Content=\"ah\""),
        (SERVER_SYSTEM_INFO, ar => { WriteShorts(ar, 3); ar.WriteWideStrNoLen("rain"); }, "InfoType=3 Content=\"rain\""),
        (SERVER_MENU, ar => { ar.WriteObject(s_object); WriteShorts(ar, 1); ar.WriteInt8(200); WriteShorts(ar,
            -2); ar.WriteWideStr("Talk"); },
            "ObjId=4294967298 Menus=[( nType=200 nMark=-2 info=\"Talk\" )]"),
        (SERVER_CLEAR_MENU, _ => { }, ""),
        (SERVER_LOCATION, ar => { ar.WriteObject(s_object); WriteFloats(ar, 1, 2, 3, 4); }, $"ObjID=4294967298 Pos=({PositionText} )"),
        (SERVER_MOVING, ar => { ar.WriteObject(s_object); WriteDest(ar); }, $"ObjID=4294967298 Dest=({DestinationText} )"),
        (SERVER_ALL_DEST, ar => { WriteShorts(ar, 1); ar.WriteObject(s_object); WriteDest(ar); },
            $"MovingQueue=[( ObjID=4294967298 Dest=({DestinationText} ) )]"),
        (SERVER_WARNING, ar => { WriteShorts(ar, 3); ar.WriteWideStrNoLen("no"); }, "WarningType=3 WarningInfo=\"no\""),
        (SERVER_FROM_GMCC, ar => { WriteInts(ar, 3); ar.WriteUnicodeLen("GM", 66); ar.WriteWideStrNoLen("hello"); },
            "Id=3 Name=\"GM\" Info=\"hello\""),
        (SERVER_LINK_TO, WriteLink, $"Self=4294967298 Target=4294967298 Postion=({PositionText} )"),
        (SERVER_UNLINK, ar => ar.WriteObject(s_object), "ObjID=4294967298"),
        (SERVER_LINK_MOVE, WriteLink, $"Self=4294967298 Target=4294967298 Postion=({PositionText} )"),
        (SERVER_VIEW_CHANGE, ar => WriteShorts(ar, -1, 2, 3), "ViewId=-1 Index=2 NewIndex=3"),
        (SERVER_ALL_PROP, ar => { WriteShorts(ar, 1); ar.WriteObject(s_object); WriteProperties(ar); },
            "Count=1 | 4294967298 HP=100 Name=\"Lin\""),
        (SERVER_ADD_MORE_OBJECT, ar => { WriteShorts(ar, 1); ar.WriteObject(s_object); WritePosition(ar); WriteProperties(ar); },
            $"Count=1 | 4294967298({PositionText} )({DestinationText} ) HP=100 Name=\"Lin\""),
        (SERVER_REMOVE_MORE_OBJECT, ar => { WriteShorts(ar, 2); ar.WriteObject(s_object); ar.WriteObject(s_object); },
            "Removes=[4294967298, 4294967298]"),
        (SERVER_CHARGE_VALIDSTRING, ar => ar.WriteStringNoLen("abc"), "ValidString=***"),
        (SERVER_MSG_VERSION, ar => { ar.WriteInt8(1); ar.WriteInt8(10); ar.WriteInt8(0); ar.WriteInt8(1); ar.WriteInt8(2); },
            "UseSimpleProtocal=1 BeatInterval=10 CheckInterval=0 MsgEncoder=1 BeatType=2"),
        (SERVER_LOCATION_GRID, ar => { ar.WriteObject(s_object); WriteInts(ar, 3201); }, "ObjID=4294967298 GridInfo=3201"),
        (SERVER_MOVING_GRID, ar => { ar.WriteObject(s_object); WriteInts(ar, 3201); ar.WriteInt8(200); WriteInts(ar, 4); },
            "ObjID=4294967298 DestGridInfo=3201 MoveSpeed=200 MoveMode=4"),
        (SERVER_ALL_DEST_GRID, ar => { WriteInts(ar, 1); ar.WriteObject(s_object); WriteInts(ar, 3201); ar.WriteInt8(200); WriteInts(ar,
            4); },
            "GridList=[( ObjID=4294967298 Dest=3201 MoveSpeed=200 MoveMode=4 )]"),
        (SERVER_MSG_VOICE_KEY, _ => { }, ""),
    ];

    /// <summary>Registers the properties and the record table that the messages refer to.</summary>
    public static void DescribeTables()
    {
        // The place in this list is the index used on the wire: 0 is HP with a 32-bit value, 1 is
        // Name with a wide string. Another order would make WriteProperties write values that do
        // not fit their types. The instance is shared by the whole process, so this replaces what
        // an earlier test had registered.
        PropertyTables.Instance.Initilize("",
            [new("HP", OuterDataType.OUTER_TYPE_DWORD, 0), new("Name", OuterDataType.OUTER_TYPE_WIDESTR, 0)]);
        var bag = new RecData { strName = "Bag", nCols = 2 };
        // The column types tell the reader how long a cell is, as cells carry no type of their
        // own. The sample row is thus one byte, 255, followed by the string "axe".
        bag.AddRecColType(0, OuterDataType.OUTER_TYPE_BYTE);
        bag.AddRecColType(1, OuterDataType.OUTER_TYPE_STRING);
        // Bag is the only record, so it has index 0, the index WriteRecord writes.
        RecordTables.Instance.Initilize("", [bag]);
    }

    private static void WriteInts(StoreArchive ar, params int[] values) => Array.ForEach(values, value => ar.WriteInt32(value));

    /// <summary>
    /// Takes int so that samples can go past the signed range. The bits alone are sent and the
    /// reader picks the sign: 40000 is shown as 40000 for a created view, whereas -1 stays -1 in
    /// SERVER_VIEW_CHANGE.
    /// </summary>
    private static void WriteShorts(StoreArchive ar, params int[] values) => Array.ForEach(values, value => ar.WriteInt16(value));

    /// <summary>
    /// Whole numbers keep the expected text simple, since the log prints 1 and not 1.0.
    /// </summary>
    private static void WriteFloats(StoreArchive ar, params float[] values) => Array.ForEach(values, value => ar.WriteFloat(value));

    /// <summary>
    /// Writes no length in front, because the blocks of 32 and 16 bytes in SERVER_SET_ENCODE have a
    /// fixed size that the reader knows.
    /// </summary>
    private static void WriteBytes(StoreArchive ar, int count) => ar.WriteUserDataNoLen(new byte[count]);

    /// <summary>
    /// Nine different values in the order of DestinationText, so two swapped fields would show up
    /// in the log text.
    /// </summary>
    private static void WriteDest(StoreArchive ar)
    {
        WriteFloats(ar, 1, 2, 3, 4, 5, 6, 7, 8);
        WriteInts(ar, 9);
    }

    /// <summary>
    /// The destination starts again at 1, which is why both parts of the text begin with x=1.
    /// </summary>
    private static void WritePosition(StoreArchive ar)
    {
        WriteFloats(ar, 1, 2, 3, 4);
        WriteDest(ar);
    }

    /// <summary>
    /// Only a position follows the two ids. WritePosition would not fit here, as it adds a
    /// destination.
    /// </summary>
    private static void WriteLink(StoreArchive ar)
    {
        ar.WriteObject(s_object);
        ar.WriteObject(s_object);
        WriteFloats(ar, 1, 2, 3, 4);
    }

    private static void WriteProperties(StoreArchive ar)
    {
        // Two numbers with different meanings: the count of properties, 2, and the index of the
        // first one, 0. Its value 100 follows, then index 1 with its text.
        WriteShorts(ar, 2, 0);
        WriteInts(ar, 100);
        WriteShorts(ar, 1);
        ar.WriteWideStr("Lin");
    }

    /// <summary>
    /// Writes the start that the record messages share; rest holds the 16-bit numbers that differ.
    /// For a new row 4, 1 is row and number of rows, for a grid 1, 5 is the number of cells and the
    /// row of the first, and for a clear nothing follows.
    /// </summary>
    private static void WriteRecord(StoreArchive ar, params int[] rest)
    {
        // Appears in the log as ObjectFlag=2.
        ar.WriteInt8(EmObjectFlag.EM_FLAG_SCENE);
        ar.WriteObject(s_object);
        // The leading 0 is the index of Bag in the record tables.
        WriteShorts(ar, [0, .. rest]);
    }

    private static void WriteRoles(StoreArchive ar)
    {
        // Ten integers: IsFree, Points, six for the date and time, DynamicKey and the number of
        // roles. The last must equal the number of role blocks written below.
        WriteInts(ar, 1, 2, 2024, 5, 6, 7, 8, 9, 10, 2);

        // The number of tagged values in this role, which has to change along with the lines that
        // follow.
        WriteShorts(ar, 7);
        WriteTagged(VarType.VT_INT32, () => WriteInts(ar, 3));
        // A BOOL in second place: the text shows SysFlags=0, so this 1 must not turn up there.
        WriteTagged(VarType.VT_BOOL, () => ar.WriteInt8(1));
        WriteTagged(VarType.VT_WIDESTR, () => ar.WriteWideStr("Lin"));
        WriteTagged(VarType.VT_WIDESTR, () => ar.WriteWideStr("Sex,1;Job,2"));
        WriteTagged(VarType.VT_INT32, () => WriteInts(ar, 1));
        WriteTagged(VarType.VT_F64, () => ar.WriteDouble(2.5));
        // Has to appear as *** in the log, so a log that printed this text would not match the
        // sample.
        WriteTagged(VarType.VT_STRING, () => ar.WriteString("host:1:secret"));

        // A role with only three values. The text shows it with index 0 and an empty name, so
        // neither the 9 nor "unnamed" may be taken over, yet the role still counts as the second
        // one.
        WriteShorts(ar, 3);
        WriteTagged(VarType.VT_INT32, () => WriteInts(ar, 9));
        WriteTagged(VarType.VT_INT32, () => WriteInts(ar, 9));
        WriteTagged(VarType.VT_WIDESTR, () => ar.WriteWideStr("unnamed"));

        void WriteTagged(VarType type, Action write)
        {
            // The type byte goes first, as the reader needs it to know the form and length of the
            // value behind it.
            ar.WriteUInt8((uint)type);
            write();
        }
    }
}
