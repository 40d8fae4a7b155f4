@echo off
rem Builds the project %start% and the forge, lets the forge make what is missing, and starts the project with the arguments.
rem The .cmd files of the root set start, build, and waits if a failure should stay readable after a double click.
setlocal
cd /d "%~dp0.."
for %%p in (%start%) do set name=%%~nxp
set output=bin\%build%\net10.0
set forge=tools\Forge\%output%\Kiv.Forge.dll
if %build%==Release set output=bin\publish
dotnet msbuild tools\Start.proj -restore -m:1 -v:quiet -nologo -clp:NoSummary -p:Configuration=%build% -p:Start=%start%
if not %errorlevel%==0 goto failed
if not %start%==src\Serve if not %start%==tools\Forge dotnet %forge%
if not %errorlevel%==0 goto failed
dotnet %start%\%output%\Kiv.%name%.dll %*
if %errorlevel%==0 exit /b 0

:failed
set code=%errorlevel%
if not defined waits exit /b %code%
echo.
echo That didn't work. If Kiv is still running, close it first.
pause
exit /b %code%
