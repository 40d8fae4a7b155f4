@echo off
rem Builds and starts the game.
set start=src\Kiv
set build=Release
set waits=yes
if not exist "%~dp0src\Kiv\bin\publish" echo The first start builds the game, draws its pictures and makes its sounds. This takes a few minutes and needs the internet.
"%~dp0tools\run.cmd" %*
