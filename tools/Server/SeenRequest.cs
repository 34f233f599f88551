using Microsoft.AspNetCore.Http;

namespace Kelmo.Server;

/// <summary>A request as it arrived. Number counts the requests for the same path, from 1.</summary>
public sealed record SeenRequest(
    TimeSpan Time, string Method, string Path, int Number, IQueryCollection Query, byte[] Body);
