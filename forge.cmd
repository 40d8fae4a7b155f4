@echo off
rem Makes the pictures and sounds that are missing; forge sheet NAME draws a contact sheet.
set start=tools\Forge
set build=Debug
set waits=
"%~dp0tools\run.cmd" %*
