@echo off
rem test                     builds and runs every test
rem test Simulation          the tests of one project
rem test Simulation Skill    of those, the ones with that word in their class, method or case
rem test Skill               the same in all projects
setlocal
cd /d "%~dp0"
set only=*
set word=%~1
if not "%~1"=="" if exist "tests\%~1.Tests" (
    set only=%~1
    set word=%~2
)
dotnet build -m:1 -v quiet -clp:NoSummary -nologo
if not %errorlevel%==0 exit /b 1
dotnet tools\Forge\bin\Debug\net10.0\Kiv.Forge.dll
if not %errorlevel%==0 exit /b 1
set failed=
set ran=
set log=%TEMP%\kiv-test-%RANDOM%.log
rem Journeys are the cases of a single method, so they pick themselves.
set KIV_JOURNEYS=%word%
for /d %%p in (tests\%only%.Tests) do call :run %%~nxp
del "%log%"
if defined failed echo Failed:%failed%
if defined failed exit /b 1
rem A mistyped filter must not look like success.
if not defined ran echo No test ran.
if not defined ran exit /b 1
exit /b 0

:run
set filter=
if not "%word%"=="" if not %1==Journeys.Tests set filter=-method "*%word%*"
dotnet tests\%1\bin\Debug\net10.0\Kiv.%1.dll -noLogo -noColor %filter% > "%log%" 2>&1
if not %errorlevel%==0 set failed=%failed% %1
type "%log%"
for /f "usebackq tokens=2,3 delims=:, " %%a in ("%log%") do if "%%a"=="Total" if not "%%b"=="0" set ran=yes
exit /b 0
