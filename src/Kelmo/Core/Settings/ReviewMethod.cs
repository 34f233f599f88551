namespace Kelmo;

/// <summary>How the shops' reviewers see the client.</summary>
public enum ReviewMethod
{
    NotSure = -1,
    NoAudit = 0,
    AuditMethod1 = 1,
    AuditMethod2 = 2,
    AuditMethod3 = 3,
    AuditMethod4 = 4,
    AuditMethod5 = 5,
    AuditMethod6 = 6,
}
