/*
 * Checks how server data turns into a scene with its objects, tables and views, and which
 * notifications follow. One test sends whole frames through NetDataProcesser, whose dispatcher is
 * the GameCore; other tests call the core's On... methods directly with payloads built by Bytes.
 * Results are read back as text through Describe and PropertiesOf, or as the list of calls that
 * Recorder keeps. Payloads name a property or table only by its index in the process-wide tables,
 * so the constructor fills these before each test. Scene objects can be added only after
 * OnEntryScene.
 */
using System.Globalization;
using System.Linq;
using System.Text;
using Orrin.Framework.Events;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Net.Transport;
using Orrin.Framework.Objects;
using Orrin.Framework.Tests.Net;
using Orrin.Framework.Values;

namespace Orrin.Framework.Tests.Objects;

/// <summary>The tree of objects and the notifications that result from the server's data.</summary>
public class ObjectModelTests
{
    private const int SceneObject = EmObjectFlag.EM_FLAG_OBJECT;
    private const int Item = EmObjectFlag.EM_FLAG_VIEW_OBJECT;

    private static readonly OuterPost s_position = new() { x = 1, y = 2, z = 3, orient = 0.5f };
    private static readonly OuterDest s_destination = new() { x = 4, y = 5, z = 6, MoveSpeed = 7, Mode = 2 };

    private readonly GameCore _core = new();
    private readonly NetDataProcesser _processer = new(4096, new ServerMsgFactory());
    private readonly Recorder _recorder = new();

    public ObjectModelTests()
    {
        // Without this link the processer would have no core to hand its decoded messages to, and
        // the tree read by Describe would stay empty.
        _processer.Dispatcher = _core;
        // The place in this list is the index used by the payloads: 0 is ID, 1 Type, 2 Name and 3
        // HP. The type decides how many bytes follow, so "0100 05" is index 1 and a single byte,
        // which gives Type=5. Reordering or retyping an entry changes what the hex texts below
        // mean.
        PropertyTables.Instance.Initilize("props",
        [
            new("ID", OuterDataType.OUTER_TYPE_DWORD, 0),
            new("Type", OuterDataType.OUTER_TYPE_BYTE, 0),
            new("Name", OuterDataType.OUTER_TYPE_WIDESTR, 0),
            new("HP", OuterDataType.OUTER_TYPE_QWORD, 0),
        ]);
        // Record 0 has a 16-bit number and a text as its columns. Rows in the payloads carry no
        // types, so "0100 02000000 6100" can be read as 1 and "a" only with this description.
        var friends = new RecData { strName = "Friends", nCols = 2 };
        friends.AddRecColType(0, OuterDataType.OUTER_TYPE_WORD);
        friends.AddRecColType(1, OuterDataType.OUTER_TYPE_STRING);
        RecordTables.Instance.Initilize("records", [friends]);
    }

    [Fact]
    public void UnknownIndicesAreNotFound()
    {
        // Four properties and one record are defined, so 4 is the first index after the last
        // property, and -1 tests the lower end.
        foreach (int index in (int[])[-1, 4])
            Assert.False(PropertyTables.Instance.GetPropByIndex(index, out _) || RecordTables.Instance.GetRecByIndex(index, out _));
    }

    [Fact]
    public void BuildsATreeOfObjectsFromMessages()
    {
        // An id is two little-endian words, here 1 and 2. As text it becomes one number with the
        // first word on top: 1 * 4294967296 + 2 = 4294967298.
        const string MyId = "01000000 02000000";
        const string NpcId = "01000000 03000000";
        // These are little-endian floats, so 0000803F is 1 and 0000E040 is the speed 7; the last
        // four bytes are the integer mode 2. The values equal those of s_position and
        // s_destination.
        const string PositionAndDestination =
            "0000803F 00000040 00004040 0000003F  00008040 0000A040 0000C040 00000000 0000E040 00000000 00000000 00000000 02000000";

        // Property and record descriptions: ID, Type, Name and HP; Friends with a number and a text.
        Receive("09 0400  494400 03  5479706500 01  4E616D6500 08  485000 04");
        Receive("0A 0100  467269656E647300 0200 02 07");
        // The scene, the player and an NPC.
        Receive($"0B 00000000 {MyId} 0100  0000 0B000000");
        // Three properties follow the count 0300: Type 2, a Name whose length 6 counts bytes of
        // UTF-16 text with its terminator ("Me"), and HP with all bits set, which must come out as
        // -1 because the QWORD is read as signed.
        Receive($"0D {MyId} {PositionAndDestination} 0300  0100 02  0200 06000000 4D00 6500 0000  0300 FFFFFFFFFFFFFFFF");
        // The byte FF must come out as 255, so a BYTE property is unsigned, unlike the WORD column
        // below, where FFFF gives -1.
        Receive($"0D {NpcId} {PositionAndDestination} 0100  0100 FF");
        // A view of four slots with an item.
        Receive("15 1500 0400 0000");
        // View 21 (1500), slot 1, one property: ID 42. The value is replaced by 43 further down.
        Receive("18 1500 0100 0100  0000 2A000000");
        // Two friends, and another name for the second.
        Receive($"11 00 {MyId} 0000 0000 0200  FFFF 03000000 616200  0700 01000000 00");
        // Addresses a single cell by a 16-bit row and an 8-bit column: row 1, column 1 gets "c" in
        // place of the empty text, while the 7 beside it stays.
        Receive($"13 00 {MyId} 0000 0100  0100 01 02000000 6300");
        // New values for the item and the scene.
        Receive("10 01 15000000 01000000 0100  0000 2B000000");
        Receive("0F 0100  0100 09");

        Assert.Equal(
            """
            scene ID=11 Type=9
              4294967298 (1 2 3) to (4 5 6) HP=-1 Name=Me Type=2
                Friends [-1 ab] [7 c]
              4294967299 (1 2 3) to (4 5 6) Type=255
            view 21 of 4
              1 ID=43
            """,
            Describe());
        // The player is the object whose id came with the scene message; its name arrives only
        // with the later message that adds the object.
        Assert.Equal("Me", NameOf(_core.GetCurrentPlayer()!));
        Assert.True(_core.IsPlayer("4294967298"));
    }

    [Fact]
    public void TheListenerIsCalledOnceForEachChange()
    {
        _core.OnEntryScene(Id(1, 2), 0, Bytes(""));
        // Type is set to 4 before the listener is attached, so the value 5 below is reported as a
        // change, while ID is reported as new.
        IGameSceneObject npc = _core.OnAddObject(Id(1, 3), s_position, s_destination, 1, Bytes("0100 04"))!;
        npc.SetDataListener(_recorder);

        _core.OnObjectProperty(SceneObject, Id(1, 3), Bytes("0200  0100 05  0000 01000000"));
        // Row 9 lies beyond the end of the empty table, so the rows are appended as 0 and 1. The
        // table is created, and reported, with the first of them.
        _core.OnRecordAddRow(SceneObject, Id(1, 3), 0, 9, 2, Bytes("0100 02000000 6100  0200 02000000 6200"));
        _core.OnRecordGrid(SceneObject, Id(1, 3), 0, 2, Bytes("0000 00 0300  0100 01 02000000 6300"));
        _core.OnRecordDelRow(SceneObject, Id(1, 3), 0, 0);
        _core.OnRecordClear(SceneObject, Id(1, 3), 0);
        // While the listener is disabled, the value is still set but not reported, so "Type is 6"
        // must be missing from the list.
        npc.EnableDataListener(false);
        npc.SetPropInt("Type", 6);
        npc.EnableDataListener(true);
        _core.OnRemoveObject(Id(1, 3));

        // The texts also show the state at the time of each call: new rows are already in the
        // table ("row 0 of 1"), a deleted row can still be read ("3 a"), and a cleared table is
        // already empty. Removing the object afterwards adds no entry.
        Assert.Equal(
            [
                "Type is 5", "new ID 1",
                "table Friends", "row 0 of 1: 1 a", "row 1 of 2: 2 b",
                "cell 0,0", "cell 1,1", "row 0 goes: 3 a", "clear, 0 left",
            ],
            _recorder.Changes);
        Assert.Null(_core.GetSceneObject("4294967299"));
    }

    [Fact]
    public void DataIsKeptWhenAListenerFails()
    {
        using var log = new LogCapture();
        _core.OnEntryScene(Id(1, 2), 0, Bytes(""));
        IGameSceneObject npc = _core.OnAddObject(Id(1, 3), s_position, s_destination, 0, Bytes(""))!;
        // From here on the recorder throws in each call, so the first property already causes a
        // failure, and everything after it shows that the work goes on.
        _recorder.Failure = new InvalidOperationException("broken");
        npc.SetDataListener(_recorder);

        Assert.True(_core.OnObjectProperty(SceneObject, Id(1, 3), Bytes("0200  0100 05  0000 01000000")));
        _core.OnRecordAddRow(SceneObject, Id(1, 3), 0, 0, 2, Bytes("0100 02000000 6100  0200 02000000 6200"));

        Assert.Equal("ID=1 Type=5", PropertiesOf(npc));
        Assert.Equal(2, npc.GetTableRows("Friends"));
        Assert.NotEmpty(log.Errors);
    }

    [Fact]
    public void TheSceneCallsTheListenersOfAProperty()
    {
        var scene = (GameScene)_core.OnEntryScene(Id(1, 2), 1, Bytes("0000 01000000"))!;
        scene.gameSceneListener.RegistPropChange("ID", _recorder.Changes.Add);
        // The second registration must have no effect: ID changes once while registered and is
        // recorded once. Each use of Changes.Add makes a new delegate, but delegates with the same
        // target and method are equal, so the later removal finds it.
        scene.gameSceneListener.RegistPropChange("ID", _recorder.Changes.Add);

        _core.OnSceneProperty(Bytes("0200  0000 02000000  0100 01"));
        scene.gameSceneListener.UnRegistPropChange("ID", _recorder.Changes.Add);
        _core.OnSceneProperty(Bytes("0100  0000 03000000"));

        Assert.Equal(["ID"], _recorder.Changes);
    }

    [Fact]
    public void APropertyOfAnotherTypeEndsTheMessage()
    {
        using var log = new LogCapture();
        _core.OnEntryScene(Id(1, 2), 0, Bytes(""));
        IGameObject npc = _core.OnAddObject(Id(1, 3), s_position, s_destination, 0, Bytes(""))!;
        // Gives ID a float type that doesn't match the table's DWORD, so the message below fails
        // at its second property.
        npc.SetPropFloat("ID", 1.5f);

        Assert.False(_core.OnObjectProperty(SceneObject, Id(1, 3), Bytes("0300  0100 05  0000 01000000  0300 0000000000000000")));

        // Type was read before the failure and stays, ID keeps its float, and HP, third in the
        // message, isn't reached.
        Assert.Equal("ID=1.5 Type=5", PropertiesOf(npc));
        Assert.Contains("VT_F32", Assert.Single(log.Errors));
    }

    [Fact]
    public void ObjectsStayUntilTheyAreRemoved()
    {
        // No scene has been entered yet, so the object has no place to go and null is returned.
        Assert.Null(_core.OnAddObject(Id(1, 3), s_position, s_destination, 0, Bytes("")));
        _core.OnEntryScene(Id(1, 2), 0, Bytes(""));
        _core.OnAddObject(Id(1, 2), s_position, s_destination, 0, Bytes(""));
        _core.OnAddObject(Id(1, 3), s_position, s_destination, 1, Bytes("0100 04"));

        // Adding an id that is already present is refused, and the existing object keeps Type=4
        // instead of taking 5.
        Assert.Null(_core.OnAddObject(Id(1, 3), s_position, s_destination, 1, Bytes("0100 05")));
        Assert.Equal("Type=4", PropertiesOf(_core.GetSceneObject("4294967299")!));

        // Other objects can be removed, but not the player's own one.
        _core.OnRemoveObject(Id(1, 3));
        _core.OnRemoveObject(Id(1, 2));
        // The id can be used again, which proves that the NPC really left the scene.
        Assert.NotNull(_core.OnAddObject(Id(1, 3), s_position, s_destination, 0, Bytes("")));
        Assert.NotNull(_core.GetCurrentPlayer());

        // Entering a scene again starts with no objects, even for the same player id.
        _core.OnEntryScene(Id(1, 2), 0, Bytes(""));
        Assert.Equal(0, _core.GetCurrentScene()!.ObjectCount());
    }

    [Fact]
    public void ObjectsMoveAndAreLinked()
    {
        _core.OnEntryScene(Id(1, 2), 0, Bytes(""));
        IGameSceneObject npc = _core.OnAddObject(Id(1, 3), s_position, s_destination, 0, Bytes(""))!;

        // A location sets position and destination together and stops the object: both x are 9 and
        // the speed is 0.
        Assert.True(_core.OnLocation(Id(1, 3), new OuterPost { x = 9 }));
        Assert.Equal((9f, 9f, 0f), (npc.GetPosiX(), npc.GetDestX(), npc.GetMoveSpeed()));
        // Moving changes only the destination, speed and mode; the position remains 9.
        Assert.True(_core.OnMoving(Id(1, 3), s_destination));
        Assert.Equal((9f, 4f, 7f, 2), (npc.GetPosiX(), npc.GetDestX(), npc.GetMoveSpeed(), npc.GetMode()));
        // On the grid, position and destination share the index 77 because the object isn't
        // moving. The mode stays at 2 from the move before.
        Assert.True(_core.OnLocationGrid(Id(1, 3), 77, 1.5f, 3, 8, isMoving: false));
        Assert.Equal((77, 77, 3f, 2), (npc.GetPosiIndex(), npc.GetDestIndex(), npc.GetMoveSpeed(), npc.GetMode()));

        Assert.True(_core.OnLinkTo(Id(1, 3), Id(1, 2), s_position));
        Assert.Equal(("4294967298", 3f), (npc.GetLinkIdent(), npc.GetLinkZ()));
        Assert.True(_core.OnUnLink(Id(1, 3)));
        Assert.Equal("", npc.GetLinkIdent());
        Assert.False(_core.OnMoving(Id(1, 9), s_destination));
    }

    [Fact]
    public void ItemsMoveBetweenTheSlotsOfAView()
    {
        _core.OnCreateView(8, 2, 0, Bytes(""));
        _core.OnViewObjectAdd(8, 0, 1, Bytes("0000 0A000000"));
        _core.OnViewObjectAdd(8, 1, 1, Bytes("0000 0B000000"));
        // The view has a capacity of 2, so its slots are 0 and 1, and slot 2 is refused.
        Assert.Null(_core.OnViewObjectAdd(8, 2, 0, Bytes("")));

        // Both slots are filled, so the items trade places: ID 10 goes to slot 1 and ID 11 to slot
        // 0.
        Assert.True(_core.OnViewObjectChangePos(8, 0, 1));
        Assert.Equal("view 8 of 2\n  0 ID=11\n  1 ID=10", Describe());

        _core.OnViewObjectRemove(8, 0);
        // With slot 0 emptied, the item simply moves there. The same call then fails, since slot 1
        // has nothing left to move.
        Assert.True(_core.OnViewObjectChangePos(8, 1, 0));
        Assert.False(_core.OnViewObjectChangePos(8, 1, 0));
        // The id names the slot, not the item, so after the move 8 and 0 address the item that was
        // added to slot 0 and spent some time in slot 1.
        _core.OnObjectProperty(Item, Id(8, 0), Bytes("0100 0000 0C000000"));
        Assert.Equal("view 8 of 2\n  0 ID=12", Describe());
    }

    [Fact]
    public void ANewViewReplacesTheOldOneAndRaisesAnEvent()
    {
        void Add(SysEventServerDelView change) => _recorder.Changes.Add($"view {change.ViewId} goes");
        Events<SysEventServerDelView>.AddListener(Add);
        _core.OnCreateView(8, 2, 0, Bytes(""));
        _core.OnViewObjectAdd(8, 0, 0, Bytes(""));

        _core.OnCreateView(8, 5, 0, Bytes(""));
        // The event bus outlives the test, so the listener has to go. It goes before OnDeleteView,
        // whose event would otherwise depend on the order of the checks.
        Events<SysEventServerDelView>.RemoveListener(Add);

        Assert.Equal(["view 8 goes"], _recorder.Changes);
        Assert.Equal("view 8 of 5", Describe());
        _core.OnDeleteView(8);
        Assert.Equal(0, _core.GetViewCount());
    }

    [Fact]
    public void ReadsArgumentsWithTheirTypes()
    {
        ValueList list = ValueList.Get();

        // Each argument begins with a type byte: 02 is followed by a 32-bit number, 06 by a length
        // and text, 08 by the two words of an id. The result is the number of arguments read.
        Assert.Equal(3, ServerDataHelper.LoadVarList(Bytes("02 07000000  06 03000000 616200  08 01000000 02000000"), 3, list));
        Assert.Equal((7, "ab", "4294967298"), (list.GetInt32(0), list.GetString(1), list.GetObject(2).ToString()));

        using var log = new LogCapture();
        list.Clear();
        // Reading stops at the argument with type 01, so only one of the two is counted and one
        // error is logged.
        Assert.Equal(1, ServerDataHelper.LoadVarList(Bytes("02 07000000  01 01"), 2, list));
        Assert.Single(log.Errors);
    }

    private static ObjectID Id(uint ident, uint serial)
    {
        ObjectID id = default;
        id.Set(ident, serial);
        return id;
    }

    /// <summary>
    /// Spaces only group the fields for the reader and are removed, since FromHexString rejects
    /// them.
    /// </summary>
    private static LoadArchive Bytes(string hex)
    {
        byte[] bytes = Convert.FromHexString(hex.Replace(" ", ""));
        return new LoadArchive(bytes, bytes.Length);
    }

    /// <summary>Handles a message as if it had been received.</summary>
    private void Receive(string hex)
    {
        byte[] frame = Wire.Frame(Convert.FromHexString(hex.Replace(" ", "")));
        _processer.OnReciveData(frame, 0, frame.Length);
    }

    private static string NameOf(IGameObject obj) => obj.QueryPropString("Name", out string name) ? name : "";

    /// <summary>
    /// Sorted by name so that the expected texts don't depend on the order in which the properties
    /// arrived.
    /// </summary>
    private static string PropertiesOf(IGameObject obj)
        => string.Join(' ', obj.GetGameProps()
            .OrderBy(prop => prop.Key, StringComparer.Ordinal)
            .Select(prop => $"{prop.Key}={prop.Value.GetAndToString()}"));

    private static string CellsOf(ValueList row)
        => string.Join(' ', Enumerable.Range(0, row.GetCount()).Select(col => row.GetValue(col)!.GetAndToString()));

    private string Describe()
    {
        var lines = new StringBuilder();
        if (_core.GetCurrentScene() is { } scene)
        {
            Line($"scene {PropertiesOf(scene)}");
            foreach (IGameSceneObject obj in scene.GetObjectList().Cast<IGameSceneObject>())
            {
                string from = $"({obj.GetPosiX()} {obj.GetPosiY()} {obj.GetPosiZ()})";
                string to = $"({obj.GetDestX()} {obj.GetDestY()} {obj.GetDestZZ()})";
                Line($"  {obj.GetIdent()} {from} to {to} {PropertiesOf(obj)}");
                foreach (GameTable table in obj.GetGameTables().Values)
                {
                    IEnumerable<string> rows = Enumerable.Range(0, table.GetRowCount()).Select(row => $"[{CellsOf(table.GetRow(row)!)}]");
                    Line($"    {table.GetName()} {string.Join(' ', rows)}");
                }
            }
        }

        ValueList views = ValueList.Get();
        _core.GetViewList(views);
        for (int i = 0; i < views.GetCount(); i++)
        {
            IGameView view = _core.GetView(views.GetString(i))!;
            Line($"view {view.GetIdent()} of {view.GetCapacity()}");
            foreach (IGameObject item in view.GetObjectList().OrderBy(item => item.GetIdent(), StringComparer.Ordinal))
                Line($"  {item.GetIdent()} {PropertiesOf(item)}");
        }
        // The expected texts have no newline at their end, while Line adds one after each entry.
        return lines.ToString().TrimEnd('\n');

        void Line(string text) => lines.Append(CultureInfo.InvariantCulture, $"{text}\n");
    }

    private sealed class Recorder : IGameObjectDataListener
    {
        public List<string> Changes { get; } = [];

        public Exception? Failure { get; set; }

        public void OnPropAdd(IGameObject obj, string name, Value value) => Add($"new {name} {value.GetAndToString()}");

        public void OnPropValueChanged(IGameObject obj, string name, Value value) => Add($"{name} is {value.GetAndToString()}");

        public void OnTableAdd(IGameObject obj, GameTable table) => Add($"table {table.GetName()}");

        public void OnTableNewRow(IGameObject obj, GameTable table, int row)
            => Add($"row {row} of {table.GetRowCount()}: {CellsOf(table.GetRow(row)!)}");

        public void OnTableRemovRow(IGameObject obj, GameTable table, int row) => Add($"row {row} goes: {CellsOf(table.GetRow(row)!)}");

        public void OnTableValueChanged(IGameObject obj, GameTable table, int row, int col) => Add($"cell {row},{col}");

        public void OnTableClear(IGameObject obj, GameTable table) => Add($"clear, {table.GetRowCount()} left");

        public void OnTableRemoved(IGameObject obj, string name) => Add($"table {name} goes");

        /// <summary>
        /// Records the change before throwing, so the list contains the call even when Failure is
        /// set.
        /// </summary>
        private void Add(string change)
        {
            Changes.Add(change);
            if (Failure != null)
                throw Failure;
        }
    }
}
