using System.Linq;
using Orrin.Client.Login;
using Orrin.Client.Objects;
using Orrin.Engine;
using Orrin.Framework.Objects;
using Orrin.Framework.Tools;
using Reader = Orrin.Framework.Events.TIntCallback<Orrin.Framework.Values.ValueList>.FnCallBack;

namespace Orrin.Client.Messages;

/// <summary>
/// Hears the custom messages of the server while the player's role is in the world. ServerCustom.Table.cs tells who reads which; the other files hold
/// the readers that belong to no feature.
/// </summary>
public static partial class ServerCustom
{
    /// <summary>What a message has begun for one role in one scene, and the next must not see the end of.</summary>
    private static readonly string[] s_timers = [CheckNpc, TowerOverKey];

    private static (int Message, Reader Reader)[] s_hearing = [];

    private static IGameCore? Core => Instance.Get<Game>()?.GetCore();

    /// <summary>Begins to hear; the role must be there.</summary>
    public static void RegistRoleCallBack()
    {
        UnRegistRoleCallBack();
        if (Core is not { } core || ObjectManager.mRole is not { } role)
            return;
        s_hearing = [.. ReadersFor(role).Select(entry => (entry.Message, Guarded(entry.Reader)))];
        foreach (var (message, reader) in s_hearing)
            core.SetMainCustomListener(message, reader);
    }

    /// <summary>Stops hearing all that <see cref="RegistRoleCallBack"/> began to hear.</summary>
    public static void UnRegistRoleCallBack()
    {
        foreach (var (message, reader) in s_hearing.Reverse())
            Core?.RemoveMainCustomListener(message, reader);
        s_hearing = [];
        Array.ForEach(s_timers, timer => TimerManager.Destroy(timer));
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
