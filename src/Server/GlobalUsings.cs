global using Kelvarin.Data;
global using Kelvarin.Rules;
global using NetMsg;
global using NetMsg.Player;
global using NetWorkMsg;
