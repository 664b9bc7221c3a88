global using System.Globalization;
global using Microsoft.AspNetCore.Builder;
global using Microsoft.AspNetCore.Http;
global using Norvel.Backend.Accounts;
global using Norvel.Backend.Http;
global using Norvel.Backend.Play;
global using Norvel.Backend.Records;
global using Norvel.Backend.Storage;
