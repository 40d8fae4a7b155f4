@echo off
rem Measures the speed of something: bench NAME.
set start=tools\Bench
set build=Release
set waits=
"%~dp0tools\run.cmd" %*
