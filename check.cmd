@echo off
rem Finds mistakes in tables, maps, texts and templates.
set start=tools\Check
set build=Debug
set waits=
"%~dp0tools\run.cmd" %*
