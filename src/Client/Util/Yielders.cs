namespace Orrin.Client.Util;

/// <summary>What routines wait for.</summary>
public static class Yielders
{
    public static Wait EndOfFrame => Wait.EndOfFrame;

    public static Wait GetWaitForSeconds(float seconds) => Wait.Seconds(seconds);
}
