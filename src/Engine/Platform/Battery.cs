using static SDL.SDL3;

namespace Orrin.Engine.Platform;

public static class Battery
{
    /// <summary>0 to 1, and always 1 on a machine without a battery. The system may take some milliseconds to answer.</summary>
    public static unsafe float Level
    {
        get
        {
            int percent = -1;
            SDL_GetPowerInfo(null, &percent);
            return percent < 0 ? 1 : percent / 100f;
        }
    }
}
