Console.WriteLine("Kelvarin");
