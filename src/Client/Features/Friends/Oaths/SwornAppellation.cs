/*
 * Takes a title for one sworn friend and passes it on with the friend's name, which Show must have
 * set.
 */
using System.Globalization;
using Orrin.Client.Features.Chat;

namespace Orrin.Client.Features.Friends;

/// <summary>Gives a sworn friend a title.</summary>
public sealed class SwornAppellation : PanelLogic
{
    private const int MaxLength = 5;

    private string _swornFriendName = "";

    [OpenWith]
    public void Show(string friend)
    {
        _swornFriendName = friend;
        Need<Text>("Words").Content = Text.Escape(friend);
        Need<InputField>("InputField").Text = "";
    }

    protected override void OnInit()
    {
        BindButton("sure", Confirm);
        BindButton("cancel", HideSelf);
        BindButton(Need<Button>("Root"), HideSelf, ButtonAniType.none);
    }

    private void Confirm()
    {
        string title = Need<InputField>("InputField").Text.Trim();
        // Counts what a reader sees as characters, so a letter with a combining accent is one;
        // five pass and six don't.
        if (title.Length == 0 || new StringInfo(title).LengthInTextElements > MaxLength || FilterManager.IsContainFilterWords(title))
            ShowFailureText("ModifyAppellationTip");
        else
            Friendships.OnSwornModifyAppellation(_swornFriendName, title);
        // Closes after a refused title too, and Show empties the field next time.
        HideSelf();
    }
}
