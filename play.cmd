@echo off
rem Builds and starts the game. Publishing compiles to machine code ahead, which halves the time of a start.
cd /d "%~dp0"
if not exist src\Kiv\bin\publish echo The first start builds the game, draws its pictures and makes its sounds. This takes a few minutes.
dotnet publish -m:1 -c Release -v quiet -clp:NoSummary src\Kiv -o src\Kiv\bin\publish || exit /b 1
dotnet run -c Release --project tools\Forge || exit /b 1
dotnet src\Kiv\bin\publish\Kiv.Kiv.dll %*
