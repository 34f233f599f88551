/*
 * Numbers the languages from 1, so that an unset value reads as Unknown.
 */
namespace Kelmo.Engine;

public enum SystemLanguage
{
    Unknown = 0,
    English = 1,
    Chinese = 2,
    French = 3,
    German = 4,
    Italian = 5,
    Japanese = 6,
    Korean = 7,
    Portuguese = 8,
    Russian = 9,
    Spanish = 10,
}
