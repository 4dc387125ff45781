using System.Globalization;
using Orrin.Client.Combat;
using Orrin.Client.Scene;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.Client.Util;

/// <summary>
/// Works out the small formulas of tables: numbers and brackets with + − * / ^, and numeric properties of the scene ("#Name"), the selected
/// target ("$Name") and the player's role ("@Name"), which count 0 while they are missing. The operators * / ^ share one rank and + − a
/// lower one; within a rank the left one comes first.
/// </summary>
public static class Expression
{
    /// <summary>The value, or 0 and a line in the log for what is no formula.</summary>
    public static float Express(string? strFormula) => Express(strFormula, null);

    /// <summary>The value of a formula that has its own names, and in which powers come before products.</summary>
    /// <param name="valueOf">Null for a name that doesn't belong there.</param>
    public static float Express(string? strFormula, Func<string, float?>? valueOf)
    {
        if (string.IsNullOrWhiteSpace(strFormula))
            return 0;
        if (float.TryParse(strFormula, NumberStyles.Float, CultureInfo.InvariantCulture, out float number) && float.IsFinite(number))
            return number;

        var reader = new Reader(strFormula.Replace(" ", ""), valueOf);
        if (reader.TrySum(out double value) && (reader.IsAtEnd || reader.HasOnlyBracketsLeft))
            return (float)value;
        LogSystem.LogWarning("\"", strFormula, "\" is no formula");
        return 0;
    }

    private static float Property(char source, string name)
    {
        IGameObject? owner = source switch
        {
            '#' => GameSceneManager.mScene,
            '$' => CustomSelection.mSelectObj?.mDataObject,
            '@' => ObjectManager.mRole?.mDataObject,
            _ => null,
        };
        return owner?.QueryProp(name) switch
        {
            BooleanValue value => value.GetBool() ? 1 : 0,
            IntValue value => value.GetInt32(),
            LongValue value => value.GetInt64(),
            FloatValue value => value.GetFloat(),
            DoubleValue value => (float)value.GetDouble(),
            _ => 0,
        };
    }

    private ref struct Reader(ReadOnlySpan<char> text, Func<string, float?>? valueOf)
    {
        private ReadOnlySpan<char> _rest = text;

        public readonly bool IsAtEnd => _rest.IsEmpty;

        /// <summary>Tables close a bracket too many here and there.</summary>
        public readonly bool HasOnlyBracketsLeft => valueOf != null && !_rest.ContainsAnyExcept(')');

        public bool TrySum(out double value)
        {
            bool isSound = TryProduct(out value);
            while (isSound && TryTake("+-", out char sign))
            {
                isSound = TryProduct(out double right);
                value = sign == '+' ? value + right : value - right;
            }
            return isSound;
        }

        private bool TryProduct(out double value)
        {
            bool isSound = TryPower(out value);
            while (isSound && TryTake(valueOf == null ? "*/^" : "*/", out char sign))
            {
                isSound = TryPower(out double right);
                value = sign switch
                {
                    '*' => value * right,
                    '/' => value / right,
                    _ => Math.Pow(value, right),
                };
            }
            return isSound;
        }

        private bool TryPower(out double value)
        {
            bool isSound = TryOperand(out value);
            while (isSound && valueOf != null && TryTake("^", out _))
            {
                isSound = TryOperand(out double right);
                value = Math.Pow(value, right);
            }
            return isSound;
        }

        private bool TryOperand(out double value)
        {
            if (TryTake("-", out _))
            {
                bool isSound = TryOperand(out value);
                value = -value;
                return isSound;
            }
            if (TryTake("(", out _))
                return TrySum(out value) && TryTake(")", out _);

            int length = _rest.IndexOfAny("+-*/^()");
            var operand = length < 0 ? _rest : _rest[..length];
            _rest = _rest[operand.Length..];
            if (operand.IndexOfAnyExcept("0123456789.") < 0)
                return double.TryParse(operand, NumberStyles.Float, CultureInfo.InvariantCulture, out value);
            float? named = valueOf == null ? Property(operand[0], operand[1..].ToString()) : valueOf(operand.ToString());
            value = named ?? 0;
            return named != null;
        }

        private bool TryTake(string signs, out char sign)
        {
            sign = IsAtEnd ? default : _rest[0];
            if (IsAtEnd || !signs.Contains(sign))
                return false;
            _rest = _rest[1..];
            return true;
        }
    }
}
