using System.Buffers;
using System.Diagnostics;
using System.Net;
using System.Security.Cryptography;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Fetches a file from the resource server, checks it, puts it in its place and records it in the index.
/// </summary>
internal static class FileDownload
{
    const int BlockLength = 1 << 18;

    const int LeastPiece = 1024;

    // Lists may be a little off, and have no size for some files; the MD5 decides. But no answer may fill the disk.
    const int Tolerance = 1 << 20;
    const int LargestUnlisted = 1 << 28;

    /// <summary>
    /// Success or a wrong MD5; everything else is an exception, a limit that ran out a <see cref="TimeoutException"/>.
    /// </summary>
    public static async Task<DownloadResult> Run(
        ResourceIndexManager index, DownloadTask task, bool useBackup, DownloadLimits limits, CancellationToken stop)
    {
        var path = ClientPaths.PersistentPath(task.Path);
        task.IsGone = false;
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(stop);
        try
        {
            // First of all: nothing is fetched that the disk has no room for.
            using var file = new StagedFile(path, task.size);
            limit.CancelAfter(limits.Answer);
            var url = ClientPaths.GetHttpDownloadPath(task.Path, task.version, useBackup);
            using var request = new HttpRequestMessage(HttpMethod.Get, url);
            using var response = await HttpBody.Open(request, limit.Token);
            var md5 = await Receive(response.Content, file.Stream, task, limits, limit);
            if (md5 == null)
            {
                ClientLog.Info("{0} is longer than the {1} bytes that are listed.", task.Path, task.size);
                return DownloadResult.MD5_NOT_MATCH;
            }

            if (!md5.Equals(task.md5, StringComparison.OrdinalIgnoreCase))
            {
                ClientLog.Info("{0} has the MD5 {1}, not {2}.", task.Path, md5, task.md5);
                if (ResourceIndexManager.VerifyMd5.Value)
                    return DownloadResult.MD5_NOT_MATCH;
            }

            index.Take(file, task.Path, task.version, task.md5);
        }
        catch (OperationCanceledException) when (!stop.IsCancellationRequested)
        {
            throw new TimeoutException("The server took too long.");
        }
        catch (HttpRequestException exception) when (exception.StatusCode == HttpStatusCode.NotFound)
        {
            task.IsGone = true;
            throw;
        }

        return DownloadResult.SUCCESS;
    }

    /// <summary>Gives the MD5; null for a file that is too long to be the one that the server lists.</summary>
    static async Task<string?> Receive(
        HttpContent content, Stream file, DownloadTask task, DownloadLimits limits, CancellationTokenSource limit)
    {
        var clock = Stopwatch.StartNew();
        using var rented = MemoryPool<byte>.Shared.Rent(BlockLength);
        var (block, filled) = (rented.Memory[..BlockLength], 0);
        using var digest = IncrementalHash.CreateHash(HashAlgorithmName.MD5);
        await using var body = await content.ReadAsStreamAsync(limit.Token);
        task.ReceivedLength = 0;
        while (true)
        {
            var left = limits.Whole - clock.Elapsed;
            var time = left < TimeSpan.Zero ? TimeSpan.Zero : left < limits.Piece ? left : limits.Piece;
            var length = await HttpBody.Read(body, block[filled..], LeastPiece, limit, time);
            task.ReceivedLength = checked(task.ReceivedLength + length);
            if (task.ReceivedLength > (task.size > 0 ? (long)task.size + Tolerance : LargestUnlisted))
                return null;
            filled += length;
            if (length > 0 && BlockLength - filled >= LeastPiece)
                continue;
            digest.AppendData(block.Span[..filled]);
            file.Write(block.Span[..filled]);
            filled = 0;
            if (length == 0)
                return Convert.ToHexStringLower(digest.GetHashAndReset());
        }
    }
}
