/*
 * Declares the function type GIFT as 8, and a method taking a type and result.
 */
namespace Orrin.Client.MainView;

public static partial class FastFunctionManager
{
    public enum FunctionType
    {
        GIFT = 8,
    }

    /// <param name="result">0 shows the button.</param>
    public static void SetFunctionOpenOrClose(FunctionType type, int result) => Unbuilt.Here();
}
