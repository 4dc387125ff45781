/*
 * Checks the calculator for formulas in text form. Numbers, operators and brackets are evaluated
 * directly, while names with a prefix are read from game objects: # from the scene, $ from the
 * selected target and @ from the player's role. These are static fields, so the test that fills
 * them empties them again.
 */
using Orrin.Client.Combat;
using Orrin.Client.Objects;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Util;
using Orrin.Framework.Objects;

namespace Orrin.Client.Tests.Util;

public class ExpressionTests
{
    /// <summary>
    /// Operators of equal rank go from left to right, and ^ doesn't bind more tightly than *: 2*3^2
    /// is 6^2 = 36, and 2^3^2 is 8^2 = 64. A minus may follow another operator. Properties of
    /// missing objects count as 0.
    /// </summary>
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
    public void CalculatesFormulas(string formula, float value) => Assert.Equal(value, Expression.Express(formula));

    /// <summary>
    /// Callers can't tell an invalid formula from one whose result is 0.
    /// </summary>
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
    public void InvalidFormulasAreZero(string? formula) => Assert.Equal(0, Expression.Express(formula));

    [Fact]
    public void FormulasReadPropertiesOfSceneTargetAndRole()
    {
        var (scene, target, role) = (new Framework.Objects.GameScene(), new GameSceneObject(), new GameSceneObject());
        scene.SetPropInt("ID", 3000);
        target.SetPropBool("Boss", true);
        target.SetPropString("Name", "12");
        role.SetPropFloat("Speed", 2.5f);
        try
        {
            GameSceneManager.mScene = scene;
            CustomSelection.mSelectObj = new CGameObject { mDataObject = target };
            ObjectManager.mRole = new CRoleObject { mDataObject = role };

            Assert.Equal(3000, Expression.Express("#ID"));
            // 3000 + 1 for true + 2.5 × 2 = 3006. The text property adds 0 although it holds
            // digits, and so does the missing one.
            Assert.Equal(3006, Expression.Express("#ID + $Boss + @Speed * 2 + $Name + @None"));
            Assert.Equal(-1.5f, Expression.Express("-@Speed+1"));
        }
        finally
        {
            GameSceneManager.mScene = null;
            CustomSelection.mSelectObj = null;
            ObjectManager.mRole = null;
        }
    }
}
