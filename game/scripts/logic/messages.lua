-- Numbers of the messages between game and server; tools/Server says what is in them.
return {
  Login = 1,
  Echo = 3,
  Enter = 10,
  Appear = 11,
  Vanish = 12,
  Walk = 13,
  Strike = 14,
  Recover = 15,
  Say = 16,
  Ride = 17,
  Bag = 18,
  Use = 19,
  Talk = 20,
  Task = 21,
  Sign = 22,
  Clock = 23,
}
