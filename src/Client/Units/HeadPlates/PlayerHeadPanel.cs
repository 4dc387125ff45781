using Orrin.Client.Objects;
using Orrin.Client.Ui;
using Orrin.Engine;

namespace Orrin.Client.Units;

/// <summary>The names over everybody's heads and over things on the ground, and the bars of bosses and targets at the top of the screen.</summary>
public sealed partial class PlayerHeadPanel : PanelLogic
{
    /// <summary>Kinds of plates. Each is shown or hidden as a whole.</summary>
    public enum HeadInfoType
    {
        /// <summary>Creatures.</summary>
        Other = 0,

        /// <summary>Other players, and those who look like some.</summary>
        Player = 1,

        /// <summary>The player's own.</summary>
        MainRole = 2,
    }

    /// <summary>Gives an object its plate, if it should have one.</summary>
    public void AddInfo(CGameObject? cobj) => Unbuilt.Here();

    public void RemoveInfo(string ident) => Unbuilt.Here();

    public void ShowInfo(string ident) => Unbuilt.Here();

    public void HideInfo(string ident) => Unbuilt.Here();

    /// <summary>Shows an object's health: at the top of the screen or over its head.</summary>
    public void ShowHP(CGameObject? cobj) => Unbuilt.Here();

    public void HideHP(CGameObject? cobj) => Unbuilt.Here();

    /// <summary>Lets an object say something.</summary>
    public void AddTalkInfo(CGameObject? cobj, string content) => Unbuilt.Here();

    public void RemoveTalkInfo(string ident) => Unbuilt.Here();

    /// <summary>Names a thing on the ground.</summary>
    public void AddItemName(string ident, Node? item, string name) => Unbuilt.Here();

    public void RemoveItemName(string ident) => Unbuilt.Here();

    public void RefreshName(string ident) => Unbuilt.Here();

    public void RefreshSlider(string ident) => Unbuilt.Here();

    public void UpdateWantedPinkHead(string name) => Unbuilt.Here();

    public void UpdateBoardScore() => Unbuilt.Here();

    public void SetGuildDrinkBuff(string ident, int state, int type) => Unbuilt.Here();

    /// <summary>Shows or hides whole kinds of plates.</summary>
    public void SetAllHIAvtive(bool mainRole, bool player, bool other) => Unbuilt.Here();

    public void SetHeadInfoActive(HeadInfoType type, bool show) => Unbuilt.Here();

    public bool GetHIShowActive(HeadInfoType type) => Unbuilt.Here(true);

    public void RefreshHeadInfo(HeadInfoType type) => Unbuilt.Here();

    /// <summary>Lets the bars at the top of the screen show at all.</summary>
    public void SetTargetState(bool flag) => Unbuilt.Here();

    public void HideTarget() => Unbuilt.Here();
}
