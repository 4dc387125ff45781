using Orrin.Client.Login;
using Orrin.Framework.Objects;
using Reader = Orrin.Framework.Events.TIntCallback<Orrin.Framework.Values.ValueList>.FnCallBack;

namespace Orrin.Client.Messages;

/// <summary>
/// Hears the custom messages of the server while the player's role is in the world. ServerCustom.Table.cs tells who reads those that
/// belong to no feature.
/// </summary>
public static partial class ServerCustom
{
    private static readonly List<(int Message, Reader Reader)> s_hearing = [];

    private static IGameCore? Core => Instance.Get<Game>()?.GetCore();

    /// <summary>Begins to hear; the role must be there.</summary>
    public static void RegistRoleCallBack()
    {
        UnRegistRoleCallBack();
        foreach (var (message, reader) in Readers)
            Hear(message, reader);
    }

    /// <summary>Hears a message until <see cref="UnRegistRoleCallBack"/>.</summary>
    public static void Hear(int message, Reader reader)
    {
        Reader guarded = Guarded(reader);
        s_hearing.Add((message, guarded));
        Core?.SetMainCustomListener(message, guarded);
    }

    /// <summary>Stops hearing all that was heard for the role.</summary>
    public static void UnRegistRoleCallBack()
    {
        foreach (var (message, reader) in Enumerable.Reverse(s_hearing))
            Core?.RemoveMainCustomListener(message, reader);
        s_hearing.Clear();
        EndTransfer();
    }

    /// <summary>An error of one reader is logged, and the others of the message still hear.</summary>
    private static Reader Guarded(Reader reader) => (id, args, context) =>
    {
        try
        {
            reader(id, args, context);
        }
        catch (Exception error)
        {
            Faults.Report(error, $"Custom message {id}");
        }
    };
}
