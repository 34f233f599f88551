Console.WriteLine("Kelmo");
