/*
 * Lets the player type a new name for the role, shows the item that this costs, and sends the name
 * to the server. OnInit connects the controls, while the item cell is made at each opening and
 * recycled at closing. Typed text goes through SetmInputNameValue, which keeps it within the
 * configured length, and Confirm checks the result before it sends anything.
 */
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Money;
using Orrin.Client.Messages;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Character;

/// <summary>Renames the role, which costs an item.</summary>
public sealed class ChangeNamePanel : PanelLogic
{
    private NormalItem? _cell;

    private static string ItemId => GameConfigManager.GetStrVal("ChangeNameItemId");

    protected override void OnInit()
    {
        BindButton(Need<Button>("Root/Mid/Btns/Confirm"), Confirm);
        BindButton(Need<Button>("Root/Mid/Btns/Cancel"), HideSelf);
        Need<InputField>("Root/Mid/InputField").Changed.Add(SetmInputNameValue);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        // Recycles a cell from an earlier opening before the field is overwritten, or nothing
        // would refer to it any more.
        NormalItem.Recycle(ref _cell);
        _cell = UIManager.CreateNormalItem(UtilsProp.GetItemInfo(ItemId, 0), 1, tip: true, needNum: 1);
        if (_cell != null)
            _cell.PutInto(Need("Root/Mid/ItemPoint"));
    }

    protected override void OnClose(bool forceClose) => NormalItem.Recycle(ref _cell);

    /// <summary>Cuts a name that is too long, but not within a surrogate pair.</summary>
    private void SetmInputNameValue(string name)
    {
        int maxLength = GameConfigManager.GetIntVal("NameLength");
        if (name.Length <= maxLength)
            return;
        // Length counts UTF-16 units. With a limit of 8, a longer name is cut to 8 units, or to 7
        // if the eighth is the first half of a pair.
        if (char.IsHighSurrogate(name[maxLength - 1]))
            maxLength--;
        Need<InputField>("Root/Mid/InputField").Text = name[..maxLength];
    }

    private void Confirm()
    {
        string name = Need<InputField>("Root/Mid/InputField").Text.Trim();
        // The first check that fails gives the message. The last one also fails when there is no
        // role, because null is not true.
        string? errorKey = name.Length == 0 ? "sys_change_name_no_null"
            : name == ObjectManager.mRole?.Name ? "sys_chname_no_diff"
            : FilterManager.IsContainFilterWords(name) ? "sys_chname_not_safe"
            : ObjectManager.mRole?.Get<Purse>().HaveEnoughItem(ItemId, 1) != true ? "sys_change_name_not_item"
            : null;
        if (errorKey is not null)
            SystemText.ShowNoneSystemText(TextManager.GetString(errorKey), isSystem: true);
        else
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMSG_CHANGE_NAME,
                MessageDefine.ChangeNameCustomMsg.CHANGE_NAME_CUSTOMMSG_BEGIN_CHANGE, new WideStr(name));

        // The server may refuse the name, so the player can go on typing.
        Need<InputField>("Root/Mid/InputField").FocusAtEnd();
    }
}
