/*
 * Shows the growth of the active mount and compares its attributes with those of the next star.
 * MountPanel assigns FeedPressed, calls Init once and then Paint whenever the data changes. Paint
 * draws the growth first and continues with the name, speed and attributes if a skin is known. The
 * page does not open the food list itself: it reports the press through FeedPressed, and
 * MountPanel answers with SetFeedButton.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Fashion;
using Orrin.Framework;

namespace Orrin.Client.Features;

/// <summary>The mount's growth, and the attributes that it gives to the player.</summary>
[Layout("MountPanel/Root/Center/Info/Prop")]
public sealed class MountPropPage : SubPanelLogic
{
    /// <summary>
    /// The number of star frames that PaintGrowth addresses, StarB0 to StarB9. A step that needs
    /// more stars would still show ten.
    /// </summary>
    private const int MaxStars = 10;

    /// <summary>Called when the player opens or closes the list of food.</summary>
    [NotStored] public Action? FeedPressed { get; set; }

    /// <summary>Sets the text of the button that opens and closes the list of food.</summary>
    public void SetFeedButton(bool isFeeding) =>
        BindText(Need<Text>("ExpPanel/upgradeBtn/Text"), isFeeding ? "MountPanel_Cancel" : "MountPanel_Upgrade");

    public void Paint(Mounts mounts, MountDataViewObjectItem mount)
    {
        // At the last step there is no next star, so next stays null and the gains are left empty.
        bool canGrow = mount.stepLevel < Mounts.MaxStep;
        PaintGrowth(mounts, mount, canGrow);
        if (mounts.GetNoActiveSkin() is not { } skin)
            return;

        PropPackNew? skinPack = ObjectManager.mRole?.Get<Wardrobe>().GetMountSkinPropPack(skin.id, isActive: true), next = null;
        mounts.GetMountPropPack(mount.mountId, mount.rideStar, mount.stepLevel, out PropPackNew? current);
        // The skin's attributes are then combined into both packs, so that the difference shows
        // what the star brings and not the skin. A pack that cannot be combined is kept as it was.
        if (canGrow)
            mounts.GetMountPropPack(mount.mountId, mount.rideStar + 1, mount.stepLevel, out next);
        (current, next) = (current?.CombinePack(skinPack) ?? current, next?.CombinePack(skinPack) ?? next);

        Need<UIText>("Base/Text_Name").Content = TextManager.GetNameString(skin.name) ?? "";
        BindTextFormat(Need<Text>("Base/Text_Speed"), "MountPanel_MoveSpeed", skin.speedAdd);
        // Without attributes for this star the name and speed are already updated, while the power
        // and the rows keep their former texts.
        if (current is null)
            return;
        Need<UIText>("Base/Fight/Text").Content = $"{UtilsProp.GetBattleAbility(current, 1):N0}";
        PaintProperty("1", current.AttackAdd, next?.AttackAdd);
        PaintProperty("2", current.DefendAdd, next?.DefendAdd);
        PaintProperty("3", current.HitAdd, next?.HitAdd);
        PaintProperty("4", current.MissAdd, next?.MissAdd);
    }

    protected override void OnInit()
    {
        // FeedPressed is read at the press, so the button does nothing while no handler is set.
        BindButton(Need<Button>("ExpPanel/upgradeBtn"), () => FeedPressed?.Invoke());
        BindButton(Need<Button>("Props/btnHelp"), static () => UIManager.CreatePanel(
            nameof(SystemTips), true, TextManager.GetUIString("MountPanel_HelpTitle"), TextManager.GetUIString("MountPanel_Help")));
        SetFeedButton(isFeeding: false);
    }

    private void PaintGrowth(Mounts mounts, MountDataViewObjectItem mount, bool canGrow)
    {
        Need("UpgradeTip").Active = !canGrow;
        Need("ExpPanel/Stars").Active = Need("ExpPanel/FeedSlider").Active = canGrow;
        Need("ExpPanel/upgradeBtn/redPoint").Active = mounts.CanFeed();
        BindText(Need<Text>("ExpPanel/Image/LevelBg/Text_Step"), $"MountPanel_{mount.stepLevel}");
        // A step without a configuration needs 0 stars and hides the frames. With 5 needed and 2
        // reached, frames 0 to 4 show and stars 0 and 1 are lit.
        int stars = TemplateManager.GetTemplateData<MountStepConfigData>()?.Find(mount.stepLevel)?.NeedStar ?? 0;
        for (int i = 0; i < MaxStars; i++)
        {
            Node frame = Need("ExpPanel/Stars").FindChild($"StarB{i}")!;
            frame.Active = i < stars;
            frame.FindChild($"star{i}")!.Active = i < mount.rideStar;
        }
        // Guards the division below. The slider and its text then keep their last values.
        if (mount.upgradeFeeding <= 0)
            return;
        // The cast comes before the division to keep the fraction: 90 of 160 gives 0.5625.
        Need<Slider>("ExpPanel/FeedSlider").Value = (float)mounts.mFeedVal / mount.upgradeFeeding;
        Need<Text>("ExpPanel/FeedSlider/FeedValue").Content = $"{mounts.mFeedVal}/{mount.upgradeFeeding}";
    }

    /// <summary>An attribute, and what the next star adds to it.</summary>
    private void PaintProperty(string row, int current, int? next)
    {
        Node line = Need("Props/prop").FindChild(row)!;
        line.FindChild("Text_1")!.GetComponent<Text>()!.Content = $"{current}";
        // A missing next value makes the difference null and the text empty. From 120 to 150 shows
        // "+30", and from 120 to 115 shows "-5", where the minus sign comes from the number
        // itself.
        line.FindChild("Text_3")!.GetComponent<Text>()!.Content = (next - current) switch
        {
            null => "",
            > 0 and var gain => $"<color=#258838FF>+{gain}</color>",
            < 0 and var loss => $"<color=#CE504D>{loss}</color>",
            _ => "<color=#BCBDBD>0</color>",
        };
    }
}
