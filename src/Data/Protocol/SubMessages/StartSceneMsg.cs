namespace Orrin.Data.Protocol;

/// <summary>Client messages about the first battle.</summary>
public enum StartSceneMsg
{
    START_SCENE_CANCEL_WARING_SKILL_STOP = 0,
    START_SCENE_CANCEL_CONTROL_HP_STOP = 1,
    START_SCENE_CHANGE_NCP_RESOURCE = 3,
    START_SCENE_FORCE_LOCATE_POS = 4,
    START_SCENE_SKIP_START_SCENE = 5,
}
