/*
 * Numbers the client's messages; MessageTable pairs these ids with classes and logs messages under
 * the member names, so renaming a member changes the log.
 */
namespace Orrin.Framework.Net.Messages;

/// <summary>First byte of each message that the client sends.</summary>
public enum GlobalClineMsgId
{
    CLIENT_GET_VERIFY = 0,
    CLIENT_RET_ENCODE = 1,
    CLIENT_LOGIN = 2,
    CLIENT_WORLD_INFO = 3,
    CLIENT_CHOOSE_ROLE = 4,
    CLIENT_CREATE_ROLE = 5,
    CLIENT_DELETE_ROLE = 6,
    CLIENT_SELECT = 7,
    CLIENT_SPEECH = 8,
    CLIENT_READY = 9,
    CLIENT_CUSTOM = 10,
    CLIENT_REQUEST_MOVE = 11,
    CLIENT_REVIVE_ROLE = 12,
    /// <summary>
    /// MessageTable has no class for the ids 20 to 24.
    /// </summary>
    CLIENT_SECURITY_LOGIN = 20,
    CLIENT_REQ_OUTLINE_STAT = 21,
    CLIENT_REQ_DETAIL_STAT = 22,
    CLIENT_REQ_REMOTE_CTRL = 23,
    CLIENT_STUB_MSG_TO_SERVER = 24,
    CLIENT_BEAT = 25,
    CLIENT_TRACERT = 26,
}
