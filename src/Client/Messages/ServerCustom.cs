using Orrin.Client.Login;
using Orrin.Framework.Objects;
using Reader = Orrin.Framework.Events.TIntCallback<Orrin.Framework.Values.ValueList>.FnCallBack;

namespace Orrin.Client.Messages;

/// <summary>
/// Calls the handlers of custom messages while the player's role is in the world. ServerCustom.Table.cs has the handlers that don't belong
/// to a feature.
/// </summary>
public static partial class ServerCustom
{
    private static readonly List<(int Message, Reader Reader)> s_handlers = [];

    private static IGameCore? Core => Instance.Get<Game>()?.GetCore();

    /// <summary>Registers the handlers that don't belong to a feature, after removing all others.</summary>
    public static void RegistRoleCallBack()
    {
        UnRegistRoleCallBack();
        foreach (var (message, reader) in Readers)
            AddHandler(message, reader);
    }

    /// <summary>Registers a handler until <see cref="UnRegistRoleCallBack"/> is called.</summary>
    public static void AddHandler(int message, Reader reader)
    {
        Reader reportingReader = WithErrorReport(reader);
        s_handlers.Add((message, reportingReader));
        Core?.SetMainCustomListener(message, reportingReader);
    }

    /// <summary>Removes all handlers.</summary>
    public static void UnRegistRoleCallBack()
    {
        foreach (var (message, reader) in Enumerable.Reverse(s_handlers))
            Core?.RemoveMainCustomListener(message, reader);
        s_handlers.Clear();
        EndTransferQuestion();
    }

    /// <summary>Catches exceptions of a handler, so that others of the same message still run.</summary>
    private static Reader WithErrorReport(Reader reader) => (id, args, context) =>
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
