namespace Orrin.Client.Util;

/// <summary>Things that a routine can wait for.</summary>
public static class Yielders
{
    public static Wait EndOfFrame => Wait.EndOfFrame;

    public static Wait GetWaitForSeconds(float seconds) => Wait.Seconds(seconds);
}
