namespace Orrin.Client.Scene.Regions;

/// <summary>The kinds of things in region files.</summary>
public enum UnitType
{
    UnitType_General = 0,
    UnitType_Light = 1,
    UnitType_Camera = 2,
    UnitType_Effect = 3,
    UnitType_Sound = 4,
    UnitType_AmbienceSphere = 5,
    UnitType_Npc = 6,
}
