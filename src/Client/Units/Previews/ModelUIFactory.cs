using System.Numerics;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Engine.Windows;

namespace Orrin.Client.Units;

public enum ModelRenderType
{
    /// <summary>A picture of its own, which the window shows.</summary>
    RenderTexture = 0,

    /// <summary>In the scene of the login.</summary>
    CreateRole = 1,

    /// <summary>In the world, before the main camera.</summary>
    WithoutRT = 2,
}

/// <summary>
/// Shows bodies in windows. The window keeps the record that it gets, passes it along to exchange the body, and gives it back with
/// <see cref="DestroryUIModel"/> when it closes.
/// </summary>
public static partial class ModelUIFactory
{
    /// <summary>Shows one body in a picture of the window.</summary>
    /// <param name="sceneModelName">A stage below "Prefabs/LoginStageRole/".</param>
    /// <param name="mouseSpinParent">Dragging over it turns the body.</param>
    /// <param name="isChangeCamera">Puts the stage's camera where the two last vectors say.</param>
    /// <param name="lastInfo">The record of the body that this one replaces.</param>
    /// <param name="Presenets">False cancels what an earlier request of the same record still loads.</param>
    public static void CreateUIModel(
        string sceneModelName, RawImage? modelParent, Node? mouseSpinParent, RoleModel modelInfo, bool isChangeCamera = false, UIModelInfo? lastInfo = null,
        Action<UIModelInfo>? callback = null, float offset = 0, Vector3 camPos = default, Vector3 camRotate = default, bool Presenets = true) =>
        Unbuilt.Here();

    /// <summary>Shows one body and tells when its stage and when itself is there.</summary>
    public static void CreateUIModel(
        string stageName, bool bStageLoaded, RoleModel modelInfo, UIModelInfo? lastInfo, RawImage? rwImage, Node? mouseSpinParent,
        Action<UIModelInfo>? stageLoadedAction, Action<UIModelInfo>? modelLoadedAction, Action<UIModelInfo>? modelLoadedAction2) => Unbuilt.Here();

    /// <summary>Shows several bodies on one stage.</summary>
    /// <param name="needBlack">Darkens the picture until they are there.</param>
    public static void CreateUIModels(
        string sceneModelName, RawImage? modelParent, Node? mouseSpinParent, RoleModel[]? modelInfos, bool isChangeCamera = false,
        UIModelsInfo? lastInfo = null, Action<UIModelsInfo>? callback = null, Vector3 camPos = default, Vector3 camRotate = default,
        ModelRenderType type = ModelRenderType.RenderTexture, bool needBlack = false) => Unbuilt.Here();

    /// <summary>Shows one body on a stage that stands in the world.</summary>
    public static void CreateUIModelWithoutRT(
        string sceneModelName, RawImage? modelParent, Node? mouseSpinParent, RoleModel modelInfo, bool isChangeCamera = false, UIModelInfo? lastInfo = null,
        Action<UIModelInfo>? callback = null) => Unbuilt.Here();

    /// <summary>Shows the role that is made or chosen at the login. One load at a time.</summary>
    /// <param name="modelInfo">How the role is dressed; null shows the career as it is offered.</param>
    public static void CreateMainRoleUIModel(
        int RoleSex, int RoleCareer, Node? mouseSpinParent, UIModelInfo? lastInfo, RoleModel? modelInfo, Action<UIModelInfo>? callback) => Unbuilt.Here();

    /// <summary>Makes one body that the caller places himself.</summary>
    public static void LoadRoleModel(RawImage? modelParent, Node? mouseSpinParent, RoleModel modelInfo, Action<Node>? callback, Camera? camera) =>
        Unbuilt.Here();

    /// <summary>Loads a stage that stands in the world, by the path of its template.</summary>
    public static void CreateUISceneModelWithoutRT(string strFileName, Action<UIModelInfo>? callback) => Unbuilt.Here();

    /// <summary>Takes the body away, or everything with it.</summary>
    public static void DestroryUIModel(UIModelInfo? uInfo, bool entire) => Unbuilt.Here();

    public static void DestroryAllModel(UIModelInfo? uInfo) => Unbuilt.Here();

    /// <summary>How deep below the world the next stage stands.</summary>
    public static float GetCurRTYOffSet() => Unbuilt.Here(1000f);

    /// <summary>Lets the player turn a body by dragging over a widget.</summary>
    public static void AddSpinWithMouse(Node? mouseSpinParent, Node? target) => Unbuilt.Here();

    public static void DelSpinWithMouse(Node? mouseSpinParent) => Unbuilt.Here();

    /// <summary>Takes the player's own body apart, so that clothes can be tried on, or puts it together again.</summary>
    public static void AssembleDefaultFashionsForEdit(bool fashionEditMode) => Unbuilt.Here();

    /// <summary>Tries a fashion on the player's own body; an empty id stands for what it wears.</summary>
    public static void AssembleFashionForEdit(string selectBaseID, RehandlePart part) => Unbuilt.Here();

    /// <summary>What a window keeps of the body that it shows.</summary>
    public class UIModelInfo
    {
        public Node? oRoot;
        public Camera? camera;
        public RenderTexture? rtexture;
        public Node? oModel;
        public Node? oLight;

        /// <summary>Shows the picture instead of the widget's own material.</summary>
        public Material? material;
        public Node? markObj;
    }

    /// <summary>The same for several bodies.</summary>
    public class UIModelsInfo : UIModelInfo
    {
        public Node?[] oModels = [];
    }
}
