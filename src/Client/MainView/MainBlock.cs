using Orrin.Client.Role;

namespace Orrin.Client.MainView;

/// <summary>
/// A part of the main window that one feature owns, in a class of its own. The window finds all of them by itself and has them on its node,
/// so a block reaches every node of the window by name. Others call it by <c>PlayerMainPanel.Get&lt;SkillBar&gt;()</c>.
/// </summary>
[Layout(nameof(PlayerMainPanel))]
public abstract class MainBlock : UIBase
{
    internal static readonly Type[] Types =
        [.. typeof(MainBlock).Assembly.GetTypes()
            .Where(static type => type.IsSubclassOf(typeof(MainBlock)) && !type.IsAbstract)
            .OrderBy(static type => type.Name)];

    protected static CRoleObject? Role => ObjectManager.mRole;

    /// <summary>Once, when the window is made: the place to bind buttons.</summary>
    protected internal virtual void OnInit() { }

    /// <summary>A role stands in a scene. After every change of scenes it is a new one, and the window looks ordinary again.</summary>
    protected internal virtual void OnReady(CRoleObject role) { }

    /// <summary>The role leaves its scene.</summary>
    protected internal virtual void OnLeave() { }

    /// <summary>Escape closes what the block has laid over the world; false when that is nothing.</summary>
    protected internal virtual bool TryClose() => false;

    /// <summary>Calls now and at each change of a property, until the role or the window goes.</summary>
    protected void Follow(CRoleObject role, string property, Action read)
    {
        read();
        role.Changes(property).Add(this, _ => read());
    }
}
