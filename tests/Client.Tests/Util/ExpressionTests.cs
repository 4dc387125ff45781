using Orrin.Client.Util;

namespace Orrin.Client.Tests.Util;

public class ExpressionTests
{
    [Theory]
    [InlineData("7", 7)]
    [InlineData(" -5 ", -5)]
    [InlineData("2+3*4", 14)]
    [InlineData("(2+3)*4", 20)]
    [InlineData("((2+3)*2)", 10)]
    [InlineData("10-2-3", 5)]
    [InlineData("8/2/2", 2)]
    [InlineData("2*3^2", 36)]
    [InlineData("2^3^2", 64)]
    [InlineData(" 2 + 3 ", 5)]
    [InlineData("-5+3", -2)]
    [InlineData("3*-2", -6)]
    [InlineData("3--2", 5)]
    [InlineData("(-5)*2", -10)]
    [InlineData("(2)-1+1", 2)]
    [InlineData("5-3", 2)]
    [InlineData("1.5*2", 3)]
    [InlineData("#X+1", 1)]
    [InlineData("%Y+1", 1)]
    [InlineData("@Level", 0)]
    public void FormulasAreWorkedOut(string formula, float value) => Assert.Equal(value, Expression.Express(formula));

    [Theory]
    [InlineData("abc")]
    [InlineData("2*3(4)")]
    [InlineData("(2+3")]
    [InlineData("2+3)")]
    [InlineData("2+*3")]
    [InlineData("5*")]
    [InlineData("1.2.3")]
    [InlineData("-")]
    [InlineData("")]
    [InlineData(null)]
    public void WhatIsNoFormulaCountsNothing(string? formula) => Assert.Equal(0, Expression.Express(formula));
}
