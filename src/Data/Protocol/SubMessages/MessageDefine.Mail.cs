/*
 * Numbers the mail sub-messages from 1 in a single enum, so an unset 0 matches none of them.
 */
namespace Orrin.Data.Protocol;

public abstract partial class MessageDefine
{
    public enum MailMsg
    {
        MAIL_SUB_MSG_UNREAD_MAIL = 1,
        MAIL_SUB_MSG_RETRIEVE = 2,
        MAIL_SUB_MSG_DELETE = 3,
        MAIL_SUB_MSG_DELETE_ALL = 4,
        MAIL_SUB_MSG_PICK = 5,
        MAIL_SUB_MSG_PICK_ALL = 6,
        MAIL_SUB_MSG_READ = 7,
        MAIL_SUB_MSG_NEW_MAIL = 8,
    }
}
