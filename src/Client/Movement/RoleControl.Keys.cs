using Orrin.Client.Movement.Keys;
using Orrin.Client.Role;
using Orrin.Engine;
using Orrin.Engine.Platform;

namespace Orrin.Client.Movement;

/// <summary>Beside steering: space leaps, shift sprints as long as it is held, and R gets on the mount or off it.</summary>
public partial class RoleControl
{
    private void TakeKeys(CRoleObject role)
    {
        var input = World.Input;
        if (input.WasPressed(Key.Space))
            role.CastQinggong(role.Sprint ? BtnEventType.Up : BtnEventType.Click);
        else if (input.IsHeld(Key.LeftShift))
            role.CastQinggong(BtnEventType.Press);
        else if (role.Sprint)
            role.CastQinggong(BtnEventType.Up);

        if (input.WasPressed(Key.R))
            role.mPlayerMainPanel.OrNull()?.OnRideBtnClick(pressed: true);
    }
}
