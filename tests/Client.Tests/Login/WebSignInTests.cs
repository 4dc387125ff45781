/*
 * Starts the web login twice while the first request is unanswered, and checks that both requests
 * go out, each with its own password. SilentService takes the place of the HTTP client: it records
 * the form of a request and never calls the callback itself.
 */
using System.Linq;
using Orrin.Framework.Net.Http;

namespace Orrin.Client.Tests.Login;

public sealed class WebSignInTests : LoginFixture
{
    /// <summary>The button is enabled again before the request to the service times out.</summary>
    [Fact]
    public void ASecondAttemptDuringTheFirstUsesTheNewPassword()
    {
        var service = new SilentService();
        HttpClient.InitilizeWithHeader(service);
        try
        {
            foreach (string password in (string[])["plum", "peach"])
            {
                (Login.StageLoginWeb.UserName, Login.StageLoginWeb.Password) = ("wei", password);
                // The same stage object is started again, so it mustn't hold on to the first
                // request or its password.
                Login.StartWith(Login.StageLoginWeb);
                Login.Update(0);
            }
        }
        finally
        {
            // The client is static, so the usual one has to return even if the login throws.
            HttpClient.InitilizeWithHeader(new OrrinHttpClient());
        }

        Assert.Equal(["wei: plum", "wei: peach"], service.Requests.Select(form => $"{form["username"]}: {form["password"]}"));
    }

    private sealed class SilentService : IHttpClient
    {
        public List<Dictionary<string, string?>> Requests { get; } = [];

        /// <summary>
        /// The login should only send asynchronous requests; a blocking one fails the test.
        /// </summary>
        public HttpResult Request(string url, Dictionary<string, string?>? body, string method,
            Dictionary<string, string>? header, int nTimeout, int nRWTime) => throw new NotSupportedException();

        public HttpAsyncResult RequestAsync(string url, Dictionary<string, string?>? body, HttpAsyncCallback? cb, string method,
            Dictionary<string, string>? header, int nTimeout, int nRWTime)
        {
            Requests.Add(body!);
            return new(cb);
        }
    }
}
