@echo off
rem Reads tables, maps, texts and templates, and names what is wrong.
set start=tools\Check
set build=Debug
set waits=
"%~dp0tools\run.cmd" %*
