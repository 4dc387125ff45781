/*
 * Numbers the window's two tabs, which are cast to int to open pages.
 */
namespace Orrin.Client.Features.Friends;

public sealed partial class FriendPanel
{
    public enum SocialTab
    {
        Friend = 0,
        Mail = 1,
    }
}
