@echo off
rem Opens one part of the game alone, or draws the journeys. Without arguments, it prints a list.
set start=tools\Lab
set build=Debug
set waits=
"%~dp0tools\run.cmd" %*
