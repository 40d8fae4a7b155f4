@echo off
rem Builds and runs only the server, so that friends can play together. See serve --help.
set start=src\Serve
set build=Release
set waits=yes
"%~dp0tools\run.cmd" %*
