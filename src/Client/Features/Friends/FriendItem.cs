using Orrin.Client.Features.Social;

namespace Orrin.Client.Features.Friends;

/// <summary>Somebody in the lists of friends and foes: a <see cref="PersonRow"/> that also shows how far a friendship has grown.</summary>
[Layout("PeoplePage/Panel/List/People/Person")]
public sealed class FriendItem : PersonRow
{
    /// <param name="friend">Null hides it.</param>
    public void ShowFriendship(FriendRecordItem? friend)
    {
        Need("Friendship").Active = friend != null;
        if (friend == null)
            return;
        var next = TemplateManager.GetTemplateData<IntimacyLevelUpData>()?.Find(friend.intimacyLevel);
        bool isFull = next == null || TemplateManager.GetTemplateData<IntimacyLevelUpData>()!.IsMaxIntimacy(friend.intimacyLevel, friend.intimacyExp);
        Need<Text>("IntimacyLevel").Content = $"{friend.intimacyLevel}";
        Need<Text>("IntimacyExp").Content = isFull ? "MAX" : $"{friend.intimacyExp}/{next!.Exp}";
        Need<Slider>("IntimacySlider").Value = isFull ? 1 : (float)friend.intimacyExp / next!.Exp;
    }

    /// <summary>Sets him off from the others.</summary>
    public void Mark(bool isMarked) => Node.GetComponent<Button>()!.IsChosen = isMarked;
}
