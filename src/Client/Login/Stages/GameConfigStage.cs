/*
 * Requests the shop's settings when the stage is entered and stores them in PlayerInfoData for
 * GetAreaList. A failure is reported through OnFailed and leaves the stored settings unchanged.
 */
using System.Text.Json.Nodes;
using Orrin.Framework.Net.Http;

namespace Orrin.Client.Login;

/// <summary>Loads the shop's settings for purchases, in parallel to a login. The game also works without them.</summary>
public sealed class GameConfigStage : HttpStage
{
    public override void Enter()
    {
        if (!HttpRequest(Url, [], "GET"))
            OnFailed(EmLoginResult.EM_LOGIN_RESULT_SHOP_CONFIG_FAILED, "");
    }

    /// <summary>
    /// The base method would replace the running stage of the login sequence. OnFailed also ends
    /// here, through OnFinish(null).
    /// </summary>
    public override void OnFinish(LogicStage? nextAtage) => GetLogic().StageParal.RemoveStage(this);

    protected override void OnHttpFinish(HttpAsyncResult result, string data)
    {
        var (code, shop) = WebLoginStage.ReadAnswer(data);
        // The copies are needed because a JsonNode can't have two parents: assigning environment's
        // own nodes to shop would throw.
        if (shop?["normalEnv"] is JsonObject environment)
        {
            (shop["envId"], shop["areaList"]) = (environment["id"]?.DeepClone(), environment["areaList"]?.DeepClone());
            PlayerInfoData.shopConfigInfo = shop;
            OnFinish(null);
            return;
        }

        Trace(EmLogType.EM_LOG_DEBUG, "shop config reply:{0}", code);
        OnFailed(EmLoginResult.EM_LOGIN_RESULT_SHOP_CONFIG_FAILED, code);
    }

    protected override void OnHttpException(HttpAsyncResult? result, string msg)
    {
        Trace(EmLogType.EM_LOG_EXCEPTION, "{0}", msg);
        OnFailed(EmLoginResult.EM_LOGIN_RESULT_SHOP_CONFIG_FAILED, "");
    }
}
