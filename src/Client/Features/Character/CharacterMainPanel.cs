/*
 * Declares what the rest of the client calls on the character window. The methods marked OpenWith
 * are the ones that CharacterLinks calls when it creates the window for a link, and the others
 * each receive the new value of one attribute of the role.
 */
namespace Orrin.Client.Features.Character;

/// <summary>The role with its bag and equipment.</summary>
public sealed partial class CharacterMainPanel : PanelLogic
{
    /// <summary>
    /// CharacterLinks casts a link's number straight to CharacterTab, so tab can be a value that
    /// the enum doesn't name.
    /// </summary>
    [OpenWith]
    public void ShowTab(CharacterTab tab) => Unbuilt.Here();

    /// <summary>Shows what can be done with the equipment in a slot.</summary>
    [OpenWith]
    public void OnClickEquip(int slot, int tab) => Unbuilt.Here();

    public void OnBattleAbilityChanged(int value) => Unbuilt.Here();

    public void OnSTRChanged(int value) => Unbuilt.Here();

    public void OnAGLChanged(int value) => Unbuilt.Here();

    public void OnSTAChanged(int value) => Unbuilt.Here();

    /// <summary>
    /// Takes both ends of a range, unlike the other attributes.
    /// </summary>
    public void OnATKChanged(int min, int max) => Unbuilt.Here();

    public void OnDEFChanged(int value) => Unbuilt.Here();

    public void OnHitChanged(int value) => Unbuilt.Here();

    public void OnDODGEChanged(int value) => Unbuilt.Here();

    public void OnCritChanged(int value) => Unbuilt.Here();

    public void OnCRITRChanged(int value) => Unbuilt.Here();

    public void OnHPChanged(long value) => Unbuilt.Here();

    public void OnGaintChanged(int value) => Unbuilt.Here();

    public void OnGaintDecHurtRateChanged(int value) => Unbuilt.Here();
}
