Console.WriteLine("Kelvarin content compiler");
