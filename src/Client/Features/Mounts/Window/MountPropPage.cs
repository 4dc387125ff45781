using Orrin.Client.Features.Character;
using Orrin.Client.Features.Fashion;
using Orrin.Framework;

namespace Orrin.Client.Features;

/// <summary>How far the mount has grown, and what that is worth to the player.</summary>
[Layout("MountPanel/Root/Center/Info/Prop")]
public sealed class MountPropPage : SubPanelLogic
{
    private const int Stars = 10;

    /// <summary>The player wants to feed it, or has enough of that.</summary>
    [NotStored] public Action? FeedPressed { get; set; }

    /// <summary>The button leads to the feed, or back.</summary>
    public void ShowWay(bool isFeeding) =>
        BindText(Need<Text>("ExpPanel/upgradeBtn/Text"), isFeeding ? "MountPanel_Cancel" : "MountPanel_Upgrade");

    public void Paint(Mounts mounts, MountDataViewObjectItem mount)
    {
        bool grows = mount.stepLevel < Mounts.MaxStep;
        PaintGrowth(mounts, mount, grows);
        if (mounts.GetNoActiveSkin() is not { } skin)
            return;

        PropPackNew? worn = ObjectManager.mRole?.Get<Wardrobe>().GetMountSkinPropPack(skin.id, isActive: true), next = null;
        mounts.GetMountPropPack(mount.mountId, mount.rideStar, mount.stepLevel, out PropPackNew? now);
        if (grows)
            mounts.GetMountPropPack(mount.mountId, mount.rideStar + 1, mount.stepLevel, out next);
        (now, next) = (now?.CombinePack(worn) ?? now, next?.CombinePack(worn) ?? next);

        Need<UIText>("Base/Text_Name").Content = TextManager.GetNameString(skin.name) ?? "";
        BindTextFormat(Need<Text>("Base/Text_Speed"), "MountPanel_MoveSpeed", skin.speedAdd);
        if (now is null)
            return;
        Need<UIText>("Base/Fight/Text").Content = $"{UtilsProp.GetBattleAbility(now, 1):N0}";
        PaintProperty("1", now.AttackAdd, next?.AttackAdd);
        PaintProperty("2", now.DefendAdd, next?.DefendAdd);
        PaintProperty("3", now.HitAdd, next?.HitAdd);
        PaintProperty("4", now.MissAdd, next?.MissAdd);
    }

    protected override void OnInit()
    {
        BindButton(Need<Button>("ExpPanel/upgradeBtn"), () => FeedPressed?.Invoke());
        BindButton(Need<Button>("Props/btnHelp"), static () => UIManager.CreatePanel(
            nameof(SystemTips), true, TextManager.GetUIString("MountPanel_HelpTitle"), TextManager.GetUIString("MountPanel_Help")));
        ShowWay(isFeeding: false);
    }

    private void PaintGrowth(Mounts mounts, MountDataViewObjectItem mount, bool grows)
    {
        Need("UpgradeTip").Active = !grows;
        Need("ExpPanel/Stars").Active = Need("ExpPanel/FeedSlider").Active = grows;
        Need("ExpPanel/upgradeBtn/redPoint").Active = mounts.CanFeed();
        BindText(Need<Text>("ExpPanel/Image/LevelBg/Text_Step"), $"MountPanel_{mount.stepLevel}");
        int stars = TemplateManager.GetTemplateData<MountStepConfigData>()?.Find(mount.stepLevel)?.NeedStar ?? 0;
        for (int i = 0; i < Stars; i++)
        {
            Node frame = Need("ExpPanel/Stars").FindChild($"StarB{i}")!;
            frame.Active = i < stars;
            frame.FindChild($"star{i}")!.Active = i < mount.rideStar;
        }
        if (mount.upgradeFeeding <= 0)
            return;
        Need<Slider>("ExpPanel/FeedSlider").Value = (float)mounts.mFeedVal / mount.upgradeFeeding;
        Need<Text>("ExpPanel/FeedSlider/FeedValue").Content = $"{mounts.mFeedVal}/{mount.upgradeFeeding}";
    }

    /// <summary>An attribute, and what the next star adds to it.</summary>
    private void PaintProperty(string row, int now, int? next)
    {
        Node line = Need("Props/prop").FindChild(row)!;
        line.FindChild("Text_1")!.GetComponent<Text>()!.Content = $"{now}";
        line.FindChild("Text_3")!.GetComponent<Text>()!.Content = (next - now) switch
        {
            null => "",
            > 0 and var gain => $"<color=#258838FF>+{gain}</color>",
            < 0 and var loss => $"<color=#CE504D>{loss}</color>",
            _ => "<color=#BCBDBD>0</color>",
        };
    }
}
