@echo off
rem Builds and starts the game.
cd /d "%~dp0"
dotnet build -m:1 -c Release -v quiet -clp:NoSummary src\Kiv || exit /b 1
dotnet run -c Release --project tools\Forge || exit /b 1
dotnet run -c Release --no-build --project src\Kiv -- %*
