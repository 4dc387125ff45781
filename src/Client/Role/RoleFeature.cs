using Orrin.Client.Messages;
using Orrin.Client.Records;
using Orrin.Framework.Values;

namespace Orrin.Client.Role;

/// <summary>
/// The part of a feature that belongs to the player's role: its data, its requests and the handlers of the answers. Each role gets one
/// object of every class that derives from this, and <see cref="CRoleObject.Get{T}"/> returns it.
/// </summary>
public abstract class RoleFeature : IListener
{
    /// <summary>Not set yet in the constructor.</summary>
    public CRoleObject Role { get; internal set; } = null!;

    public bool HasEnded { get; internal set; }

    /// <summary>
    /// Called when the role enters a scene. Register handlers for messages, tables and properties here. The tables are still empty.
    /// </summary>
    public virtual void OnEnter() { }

    /// <summary>Called when the server has been told that the role is ready. Make requests here.</summary>
    public virtual void OnReady() { }

    /// <summary>
    /// Called at the end of the role's stay in a scene. Timers must be ended here; the handlers of <see cref="OnEnter"/> end by themselves.
    /// </summary>
    public virtual void OnLeave() { }

    /// <summary>Handles a custom message of the server.</summary>
    /// <param name="message">One of <see cref="Data.Protocol.CallbackDefine"/>.</param>
    protected static void Handle(int message, Action<MessageValues> handler) =>
        ServerCustom.AddHandler(message, (_, args, _) => handler(new MessageValues(args)));

    /// <summary>Handles custom messages that begin with this sub-message. The handler reads from the second value on.</summary>
    protected static void Handle(int message, Enum subMessage, Action<MessageValues> handler)
    {
        int first = Convert.ToInt32(subMessage, null);
        ServerCustom.AddHandler(message, Read);

        void Read(int id, ValueList args, object? context)
        {
            if (args.GetCount() > 0 && args.GetInt32(0) == first)
                handler(new MessageValues(args, start: 1));
        }
    }

    /// <summary>Calls the action when the role appears and at each change of a property.</summary>
    /// <param name="property">One of <see cref="Data.Protocol.ObjPropDefine"/>.</param>
    protected void Observe(string property, Action handler) => Role.Changes(property).Add(this, _ => handler());

    /// <summary>Keeps the copy of a server's table up to date.</summary>
    protected void Mirror(IRecordView table) => Role.AddView(table);

    /// <summary>Keeps the copy of a server's container up to date.</summary>
    protected static void Mirror(DataViewListener container) => container.RegistViewCallback();
}
