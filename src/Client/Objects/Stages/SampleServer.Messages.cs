using System.Reflection;
using Orrin.Client.Messages;
using Orrin.Client.Records;
using Orrin.Framework.Net;
using Orrin.Framework.Net.Log;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.Client.Objects.Stages;

// Requests and their answers, and what the role owns.
public static partial class SampleServer
{
    private static Wire? s_wire;

    /// <summary>The custom requests since <see cref="Connect"/>, by name and with their values: CLIENT_CUSTOMMSG_TEAM 8 1.</summary>
    public static IReadOnlyList<string> Requests => Connect().Requests;

    /// <summary>Receives the game's requests from now on, until the stage ends.</summary>
    public static Wire Connect() =>
        s_wire != null && s_wire.World == World.Current ? s_wire : s_wire = new Node("server").AddComponent<Wire>();

    /// <summary>Answers requests of a feature, a moment later.</summary>
    public static void Answer(CustomHeader request, Action<MessageValues> answer) => Connect().Answers[((int)request, null)] = answer;

    /// <summary>Answers the requests whose first value is the given one; the answer reads them from the second value on.</summary>
    public static void Answer(CustomHeader request, Enum subMessage, Action<MessageValues> answer) =>
        Connect().Answers[((int)request, Convert.ToInt32(subMessage, null))] = answer;

    /// <summary>Sends a message of a feature to the game.</summary>
    /// <param name="message">One of <see cref="CallbackDefine"/>.</param>
    public static void Send(int message, params object[] values)
    {
        var custom = new MessageServerCustom { Cmd = message };
        foreach (object value in values)
        {
            object sent = value is Enum ? Convert.ToInt32(value, null) : value;
            GameCommand.AddObjectArgs(ref custom.Args, ref sent);
        }

        Core.OnMessage((int)EmNetId.EM_NET_MAIN, (int)GlobalServerMsg.SERVER_CUSTOM, custom);
    }

    /// <summary>Adds a row to one of the role's record tables. The first row decides the types of the columns.</summary>
    /// <param name="table">Its name, such as those in <see cref="DataViewRecordNameDefine"/>.</param>
    public static void AddRow(string table, params object[] cells)
    {
        var owner = (LGameObject)ObjectManager.mRole!.mDataObject!;
        var rows = owner.GetTable(table) ?? AddTable(owner, table, cells);
        rows.Listener = null;
        int row = rows.InsertRow(rows.GetRowCount());
        for (int column = 0; column < cells.Length; column++)
            rows.SetValue(row, column, ValueOf(cells[column]));
        rows.Listener = owner;
        owner.OnTableNewRow(rows, row);
    }

    /// <summary>Puts an item into one of the role's containers, such as PackageDataView, the bag.</summary>
    public static void AddItem<TContainer>(int slot, params (string Name, object Value)[] properties)
        where TContainer : DataViewListener, new()
    {
        var mirror = Instance.Get<TContainer>()!;
        uint id = (uint)mirror.ViewId;
        if (mirror.View == null)
        {
            var view = Core.OnCreateView(id, 200, 0, new LoadArchive())!;
            view.SetDataListener(mirror);
            mirror.on_create_view(view);
            Connect().Filled.Add(mirror);
        }

        var item = Core.OnViewObjectAdd(id, slot, 0, new LoadArchive())
            ?? throw new ArgumentException($"Slot {slot} of container {id} is taken.", nameof(slot));
        foreach (var (name, value) in properties)
            Set(item, name, value);
        item.SetDataListener(mirror);
        mirror.on_view_addObject(item, slot);
    }

    private static GameTable AddTable(LGameObject owner, string name, object[] cells)
    {
        var table = new GameTable(cells.Length);
        table.SetName(name);
        for (int column = 0; column < cells.Length; column++)
            table.SetColType(column, ValueOf(cells[column]).ValueType);
        owner.AddTable(name, table);
        return table;
    }

    private static Value ValueOf(object cell)
    {
        var list = ValueList.Get();
        GameCommand.AddObjectArgs(ref list, ref cell);
        return list.GetValue(0)!;
    }

    /// <summary>The server's end of the connection. It lives in the stage's world, and ends with it.</summary>
    public sealed class Wire : Component
    {
        private const int HeaderSize = 21;

        private readonly List<(int Id, ValueList Values)> _waiting = [];

        internal List<string> Requests { get; } = [];

        /// <summary>The containers with sample items. They are cleared when the stage ends.</summary>
        internal List<DataViewListener> Filled { get; } = [];

        internal Dictionary<(int Request, int? SubMessage), Action<MessageValues>> Answers { get; } = [];

        protected override void OnEnabled()
        {
            var connection = DispatchProxy.Create<IClientNetwork, Connection>();
            ((Connection)connection).Sent = Receive;
            Core.SetMainNet(connection);
        }

        protected override void OnFrame()
        {
            for (int remaining = _waiting.Count; remaining > 0; remaining--)
            {
                var (id, values) = _waiting[0];
                _waiting.RemoveAt(0);
                if (values.GetType(1) == VarType.VT_INT32 && Answers.TryGetValue((id, values.GetInt32(1)), out var answer))
                    answer(new(values, start: 2));
                else if (Answers.TryGetValue((id, null), out answer))
                    answer(new(values, start: 1));
            }
        }

        protected override void OnDestroyed()
        {
            foreach (var mirror in Filled)
            {
                mirror.on_delete_view();
                Core.OnDeleteView((uint)mirror.ViewId);
            }

            if (s_wire != this)
                return;
            Core.SetMainNet(null);
            s_wire = null;
        }

        private void Receive(byte[] data, int offset, int size)
        {
            if (data[offset] != (byte)GlobalClineMsgId.CLIENT_CUSTOM)
                return;
            var values = ValueList.Get();
            var message = new LoadArchive(data, offset + HeaderSize, size - HeaderSize);
            message.ReadInt16(out int count);
            ServerDataHelper.LoadVarList(message, count, values);
            int id = values.GetInt32(0);
            _waiting.Add((id, values));
            Requests.Add(string.Join(' ',
                Enumerable.Range(1, count - 1).Select(i => PacketLog.Describe(values.GetValue(i))).Prepend($"{(CustomHeader)id}")));
        }
    }

    /// <summary>A connection that is always up.</summary>
    public class Connection : DispatchProxy
    {
        internal Action<byte[], int, int>? Sent { get; set; }

        protected override object? Invoke(MethodInfo? method, object?[]? arguments)
        {
            if (arguments is [byte[] data, int offset, int size])
                Sent!(data, offset, size);
            var type = method!.ReturnType;
            return type == typeof(bool) ? true : type.IsValueType && type != typeof(void) ? Activator.CreateInstance(type) : null;
        }
    }
}
