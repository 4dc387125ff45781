using Orrin.Client.Messages;
using Orrin.Client.Records;
using Orrin.Framework.Values;

namespace Orrin.Client.Role;

/// <summary>
/// A feature's own part of the player's role: what it knows of the role, asks the server and does with the answers. Every role has one of
/// each class that derives from this, listed nowhere; <see cref="CRoleObject.Get{T}"/> finds it. What it joins in
/// <see cref="OnEnter"/> ends with the role.
/// </summary>
public abstract class RoleFeature : IListener
{
    /// <summary>Not yet there in the constructor.</summary>
    public CRoleObject Role { get; internal set; } = null!;

    public bool HasEnded { get; internal set; }

    /// <summary>
    /// The role comes into a scene: the place to say what the feature hears. The server's tables and containers are still to come.
    /// </summary>
    public virtual void OnEnter() { }

    /// <summary>The server knows that the role is ready: the place to ask it for more.</summary>
    public virtual void OnReady() { }

    /// <summary>The role leaves the scene. What <see cref="OnEnter"/> has joined ends right after that, by itself.</summary>
    public virtual void OnLeave() { }

    /// <summary>Reads a custom message of the server.</summary>
    /// <param name="message">One of <see cref="Data.Protocol.CallbackDefine"/>.</param>
    protected static void Hear(int message, Action<MessageValues> read) =>
        ServerCustom.Hear(message, (_, args, _) => read(new MessageValues(args)));

    /// <summary>Reads the custom messages whose first value is the given one, from their second value on.</summary>
    protected static void Hear(int message, Enum about, Action<MessageValues> read)
    {
        int first = Convert.ToInt32(about, null);
        ServerCustom.Hear(message, Read);

        void Read(int id, ValueList args, object? context)
        {
            if (args.GetCount() > 0 && args.GetInt32(0) == first)
                read(new MessageValues(args, start: 1));
        }
    }

    /// <summary>Reads a property of the role, once when the role comes and at each change.</summary>
    /// <param name="property">One of <see cref="Data.Protocol.ObjPropDefine"/>.</param>
    protected void Follow(string property, Action read) => Role.Changes(property).Add(this, _ => read());

    /// <summary>Lets a view mirror its table.</summary>
    protected void Mirror(IRecordView table) => Role.AddView(table);

    /// <summary>Lets a view mirror its container.</summary>
    protected static void Mirror(DataViewListener container) => container.RegistViewCallback();
}
