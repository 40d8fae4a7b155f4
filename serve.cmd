@echo off
rem Builds and runs the server alone, for friends to share. serve --help tells more.
set start=src\Serve
set build=Release
set waits=yes
"%~dp0tools\run.cmd" %*
