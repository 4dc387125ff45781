using Orrin.Client.Role;

namespace Orrin.Client.MainView;

// Which block has changed the window for its scene.
public partial class PlayerMainPanel
{
    private ModeBlock? _mode;

    /// <summary>Lets the feature to which the scene belongs change the window, until the role leaves.</summary>
    public void EnterMode(CRoleObject role, MainMode mode)
    {
        _mode = _blocks.OfType<ModeBlock>().FirstOrDefault(block => block.Modes.Contains(mode));
        if (_mode != null)
            _mode.Enter(role, mode);
    }

    private void ExitMode()
    {
        var mode = _mode;
        _mode = null;
        if (mode != null)
            mode.End();
    }
}
