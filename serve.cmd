@echo off
rem Builds and runs the server alone.
cd /d "%~dp0"
dotnet run -c Release --project src\Serve -- %*
