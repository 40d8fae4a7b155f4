@echo off
rem Measures: bench NAME.
set start=tools\Bench
set build=Release
set waits=
"%~dp0tools\run.cmd" %*
