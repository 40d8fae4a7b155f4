@echo off
rem Measures: bench NAME.
set start=tools\Bench
set configuration=Release
set waits=
"%~dp0tools\run.cmd" %*
