/*
 * Holds one property of another player as a boxed value plus the type the server sent. Profiles
 * reads each property of an answer through Read, which picks the reader call by type. The getters
 * then convert the value on demand, without regard to its type.
 */
using System.Globalization;
using Orrin.Client.Messages;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Character;

/// <summary>A property of another player. It can be read as any kind; what can't be converted reads as 0 or "".</summary>
/// <param name="value">Null when the server has none.</param>
public sealed class PlayerQueryInfo(string propName = "", VarType type = VarType.VT_NONE, object? value = null)
{
    public string propName { get; } = propName;

    public VarType GetVarType => type;

    /// <summary>
    /// Looks at the type alone, not at the value.
    /// </summary>
    public bool IsNull => type == VarType.VT_NONE;

    public bool GetBool => To(Convert.ToBoolean);

    public int GetInt32 => To(Convert.ToInt32);

    public long GetInt64 => To(Convert.ToInt64);

    public float GetFloat => To(Convert.ToSingle);

    public double GetDouble => To(Convert.ToDouble);

    public string GetString => Convert.ToString(value, CultureInfo.InvariantCulture) ?? "";

    public string GetWideStr => GetString;

    /// <summary>
    /// A type not listed consumes nothing from the message and leaves a null value.
    /// </summary>
    internal static PlayerQueryInfo Read(string name, VarType type, MessageValues read) => new(name, type, type switch
    {
        VarType.VT_BOOL => read.Bool(),
        VarType.VT_INT32 => read.Int(),
        VarType.VT_INT64 => read.Long(),
        VarType.VT_F32 => read.Float(),
        VarType.VT_F64 => read.Double(),
        VarType.VT_STRING => read.Text(),
        VarType.VT_WIDESTR => read.WideText(),
        _ => null,
    });

    /// <summary>
    /// Convert turns null into 0 or false by itself. The catch covers the rest: "abc" as an int, or
    /// 3000000000 as an int, gives 0.
    /// </summary>
    private T To<T>(Func<object?, IFormatProvider, T> convert) where T : struct
    {
        try
        {
            return convert(value, CultureInfo.InvariantCulture);
        }
        catch (Exception error) when (error is FormatException or OverflowException or InvalidCastException)
        {
            return default;
        }
    }
}
