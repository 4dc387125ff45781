using System.Globalization;
using Orrin.Client.Combat;
using Orrin.Client.Scene;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.Client.Util;

/// <summary>
/// Calculates the formulas in tables. They contain numbers, brackets, the operators + − * / ^, and properties of the scene ("#Name"), of
/// the selected target ("$Name") and of the player's role ("@Name"). Missing properties count as 0. Without <c>valueOf</c>,
/// * / ^ have the same precedence. That of + − is lower. Operators of the same precedence are applied from left to right.
/// </summary>
public static class Expression
{
    /// <summary>The value of a formula. An invalid formula is logged, and its value is 0.</summary>
    public static float Express(string? strFormula) => Express(strFormula, null);

    /// <summary>The value of a formula with names of its own, in which ^ has a higher precedence than * and /.</summary>
    /// <param name="valueOf">Returns the value of a name, or null if the name is unknown.</param>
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

        /// <summary>Formulas with names of their own may end in surplus closing brackets.</summary>
        public readonly bool HasOnlyBracketsLeft => valueOf != null && !_rest.ContainsAnyExcept(')');

        public bool TrySum(out double value)
        {
            bool isValid = TryProduct(out value);
            while (isValid && TryTake("+-", out char symbol))
            {
                isValid = TryProduct(out double right);
                value = symbol == '+' ? value + right : value - right;
            }
            return isValid;
        }

        private bool TryProduct(out double value)
        {
            bool isValid = TryPower(out value);
            while (isValid && TryTake(valueOf == null ? "*/^" : "*/", out char symbol))
            {
                isValid = TryPower(out double right);
                value = symbol switch
                {
                    '*' => value * right,
                    '/' => value / right,
                    _ => Math.Pow(value, right),
                };
            }
            return isValid;
        }

        private bool TryPower(out double value)
        {
            bool isValid = TryOperand(out value);
            while (isValid && valueOf != null && TryTake("^", out _))
            {
                isValid = TryOperand(out double right);
                value = Math.Pow(value, right);
            }
            return isValid;
        }

        private bool TryOperand(out double value)
        {
            if (TryTake("-", out _))
            {
                bool isValid = TryOperand(out value);
                value = -value;
                return isValid;
            }
            if (TryTake("(", out _))
                return TrySum(out value) && TryTake(")", out _);

            int length = _rest.IndexOfAny("+-*/^()");
            var operand = length < 0 ? _rest : _rest[..length];
            _rest = _rest[operand.Length..];
            if (operand.IndexOfAnyExcept("0123456789.") < 0)
                return double.TryParse(operand, NumberStyles.Float, CultureInfo.InvariantCulture, out value);
            float? propertyValue = valueOf == null ? Property(operand[0], operand[1..].ToString()) : valueOf(operand.ToString());
            value = propertyValue ?? 0;
            return propertyValue != null;
        }

        private bool TryTake(string symbols, out char symbol)
        {
            symbol = IsAtEnd ? default : _rest[0];
            if (IsAtEnd || !symbols.Contains(symbol))
                return false;
            _rest = _rest[1..];
            return true;
        }
    }
}
