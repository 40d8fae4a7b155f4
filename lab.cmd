@echo off
rem Opens one thing alone, or draws the journeys. Without arguments it says how.
set start=tools\Lab
set build=Debug
set waits=
"%~dp0tools\run.cmd" %*
