@echo off
rem Builds and runs every test.
cd /d "%~dp0"
dotnet build -m:1 -v quiet -clp:NoSummary || exit /b 1
dotnet run --no-build --project tools\Forge || exit /b 1
dotnet test --no-build
