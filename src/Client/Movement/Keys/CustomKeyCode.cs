/*
 * Numbers the keys that key bindings use for window buttons and skills; Button1 to Button3 have
 * the same values, 30 to 32, in both enums.
 */
namespace Orrin.Client.Movement.Keys;

/// <summary>Keys for the buttons of the main window.</summary>
public enum CustomKeyCode
{
    /// <summary>
    /// Below zero because 0 is already SmallMap.
    /// </summary>
    None = -1,
    SmallMap = 0,
    BitMap = 1,
    Joystick = 2,
    Attack1 = 3,
    Skill1 = 4,
    Skill2 = 5,
    Skill3 = 6,
    Skill4 = 7,
    Skill5 = 8,
    Skill6 = 9,
    Skill7 = 10,
    Skill8 = 11,
    Skill9 = 12,
    Skill10 = 13,
    Button1 = 30,
    Button2 = 31,
    Button3 = 32,
}

public enum UIKeyCode
{
    None = 0,
    Button1 = 30,
    Button2 = 31,
    Button3 = 32,
}
